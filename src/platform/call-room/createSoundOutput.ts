import type { SoundOutput } from './deviceTypes';
import { toVolume } from './toVolume';

/** Milliseconds in which a sound must have loaded. */
const LOAD_WITHIN = 10_000;
/** Milliseconds after which a sound that should have ended counts as ended. */
const GRACE = 1_000;

async function fetchSound(url: string, signal: AbortSignal): Promise<ArrayBuffer> {
  const response = await fetch(url, { signal });
  if (!response.ok) throw new Error(`The sound cannot be loaded: ${response.status}`);
  return response.arrayBuffer();
}

export function createSoundOutput(): SoundOutput {
  const context = new AudioContext();
  const gain = context.createGain();
  const analyser = context.createAnalyser();
  gain.connect(analyser).connect(context.destination);
  const samples = new Float32Array(analyser.fftSize);

  /** A page that was not touched yet, or that the system silences, never tells of an end. */
  const playToEnd = (source: AudioBufferSourceNode, { duration }: AudioBuffer) =>
    new Promise<void>((resolve) => {
      source.onended = () => resolve();
      setTimeout(resolve, duration * 1000 + GRACE);
      source.connect(gain);
      source.start();
    });

  return {
    load(url) {
      const end = new AbortController();
      const timer = setTimeout(() => end.abort(), LOAD_WITHIN);
      const loading = fetchSound(url, end.signal)
        .then((file) => context.decodeAudioData(file))
        .finally(() => clearTimeout(timer));
      // Whoever plays it hears of a failure.
      loading.catch(() => undefined);
      let source: AudioBufferSourceNode | undefined;
      return {
        async play() {
          const buffer = await loading;
          if (end.signal.aborted) return;
          void context.resume();
          source = new AudioBufferSourceNode(context, { buffer });
          await playToEnd(source, buffer);
          source.disconnect();
        },
        stop() {
          end.abort();
          source?.disconnect();
        },
      };
    },
    setVolume(volume) {
      gain.gain.value = Math.min(1, volume / 100);
    },
    getVolume() {
      analyser.getFloatTimeDomainData(samples);
      return toVolume(Int16Array.from(samples, (sample) => sample * 0x7fff));
    },
    close: () => void context.close(),
  };
}
