import type { PlayableSound, SoundOutput } from './deviceTypes';
import { measureVolume } from './measureVolume';

const SOUND_LOAD_TIMEOUT_MS = 10_000;
/** If the `ended` event does not fire, a sound counts as ended this long after its expected end. */
const ENDED_EVENT_GRACE_MS = 1_000;

async function fetchSound(url: string, signal: AbortSignal): Promise<ArrayBuffer> {
  const response = await fetch(url, { signal });
  if (!response.ok) throw new Error(`The sound cannot be loaded: ${response.status}`);
  return response.arrayBuffer();
}

/**
 * Plays a sound, and resolves at its end. Also resolves after a timeout, because the `ended` event
 * never fires if the browser blocks autoplay or the system suspends the sound.
 */
const playToEnd = (source: AudioBufferSourceNode, durationSeconds: number) =>
  new Promise<void>((resolve) => {
    const timer = setTimeout(resolve, durationSeconds * 1000 + ENDED_EVENT_GRACE_MS);
    source.onended = () => {
      clearTimeout(timer);
      resolve();
    };
    source.start();
  });

/** Loads a sound, which is then played through `target`, a node of `context`. */
function loadSound(url: string, context: AudioContext, target: AudioNode): PlayableSound {
  const download = new AbortController();
  const timer = setTimeout(() => download.abort(), SOUND_LOAD_TIMEOUT_MS);
  const loading = fetchSound(url, download.signal)
    .then((file) => context.decodeAudioData(file))
    .finally(() => clearTimeout(timer));
  // If the download fails before `play` is called, prevent the browser's error about an unhandled
  // rejection. `play` reports the failure.
  loading.catch(() => undefined);
  let isStopped = false;
  let source: AudioBufferSourceNode | undefined;
  return {
    async play() {
      try {
        const buffer = await loading;
        if (isStopped) return;
        // Ignore the error if the browser blocks the sound. `playToEnd` then resolves after its
        // timeout.
        context.resume().catch(() => undefined);
        source = new AudioBufferSourceNode(context, { buffer });
        source.connect(target);
        await playToEnd(source, buffer.duration);
        source.disconnect();
      } catch (error) {
        // `stop` aborts the download, which is not a failure.
        if (!isStopped) throw error;
      }
    },
    stop() {
      isStopped = true;
      download.abort();
      source?.stop();
      source?.disconnect();
    },
  };
}

export function createSoundOutput(): SoundOutput {
  const context = new AudioContext();
  const gain = context.createGain();
  const analyser = context.createAnalyser();
  gain.connect(analyser).connect(context.destination);
  const samples = new Float32Array(analyser.fftSize);

  return {
    load: (url) => loadSound(url, context, gain),
    setVolume(volume) {
      gain.gain.value = Math.min(1, volume / 100);
    },
    getVolume() {
      analyser.getFloatTimeDomainData(samples);
      return measureVolume(Int16Array.from(samples, (sample) => sample * 0x7fff));
    },
    close() {
      void context.close();
    },
  };
}
