import { VOICE_SAMPLE_RATE } from './createAudioFrameSplitter';
import type { ListenToMicrophone, MicrophoneOptions } from './deviceTypes';

/** Browsers remove the echo of the role's voice from the microphone's sound. */
export const HAS_ECHO_CANCELLATION = true;

/** Runs in an audio thread, and sends the samples to the page every tenth of a second. */
const WORKLET_SCRIPT = `
registerProcessor('listener', class extends AudioWorkletProcessor {
  batch = new Float32Array(Math.round(sampleRate / 10));
  length = 0;
  process([[samples = []]]) {
    for (const sample of samples) {
      this.batch[this.length++] = sample;
      if (this.length < this.batch.length) continue;
      this.port.postMessage(this.batch);
      this.length = 0;
    }
    return true;
  }
});`;

async function loadWorklet({ audioWorklet }: AudioContext): Promise<void> {
  const scriptUrl = URL.createObjectURL(new Blob([WORKLET_SCRIPT], { type: 'text/javascript' }));
  try {
    await audioWorklet.addModule(scriptUrl);
  } finally {
    URL.revokeObjectURL(scriptUrl);
  }
}

/** Creates an audio context that receives the sound of a microphone. */
function createMicrophoneSource(stream: MediaStream, options?: AudioContextOptions) {
  const context = new AudioContext(options);
  try {
    return { context, source: context.createMediaStreamSource(stream) };
  } catch (error) {
    void context.close();
    throw error;
  }
}

function createSourceWithVoiceSampleRate(stream: MediaStream) {
  try {
    return createMicrophoneSource(stream, { sampleRate: VOICE_SAMPLE_RATE });
  } catch {
    // Older versions of Firefox do not support a sample rate that differs from the microphone's, so
    // use the default one. `createAudioFrameSplitter` converts the samples.
    return createMicrophoneSource(stream);
  }
}

/**
 * Resumes the audio context after a phone call. Safari on iPhones interrupts the context, and does
 * not always resume it. The call in the app would then continue without the user's voice.
 */
function resumeAfterInterruptions(context: AudioContext): void {
  context.onstatechange = () => {
    if (context.state !== 'running' && context.state !== 'closed') {
      context.resume().catch(() => undefined);
    }
  };
}

interface RunningMicrophone {
  track: MediaStreamTrack;
  close(): void;
}

/** Opens a microphone, and passes its sound to `onSound` until `close` is called. */
async function startMicrophone(onSound: MicrophoneOptions['onSound']): Promise<RunningMicrophone> {
  const stream = await navigator.mediaDevices.getUserMedia({
    audio: { channelCount: 1, echoCancellation: true, noiseSuppression: true },
  });
  const track = stream.getAudioTracks()[0]!;
  let context: AudioContext | undefined;
  function close(): void {
    track.stop();
    void context?.close();
  }
  try {
    const microphone = createSourceWithVoiceSampleRate(stream);
    context = microphone.context;
    resumeAfterInterruptions(context);
    await loadWorklet(context);
    const worklet = new AudioWorkletNode(context, 'listener', {
      numberOfOutputs: 0,
      channelCount: 1,
      channelCountMode: 'explicit',
    });
    const { sampleRate } = context;
    worklet.port.onmessage = ({ data }: MessageEvent<Float32Array>) => onSound(data, sampleRate);
    microphone.source.connect(worklet);
    return { track, close };
  } catch (error) {
    close();
    throw error;
  }
}

/** Resolves when a microphone fails or is unplugged, or when the signal is aborted. */
const waitForEnd = (track: MediaStreamTrack, signal: AbortSignal): Promise<void> =>
  new Promise((resolve) => {
    if (signal.aborted || track.readyState === 'ended') resolve();
    signal.addEventListener('abort', () => resolve());
    track.addEventListener('ended', () => resolve());
  });

/**
 * If the microphone stops within this time after opening, this counts as a failure. The recorded
 * sound cannot show a failure, because browsers send silence for a failed microphone.
 */
const MIN_HEALTHY_MICROPHONE_UPTIME_MS = 3000;
/** After this many failures in a row, the app stops reopening the microphone. */
const MAX_MICROPHONE_FAILURES_IN_A_ROW = 5;

/**
 * Whenever the microphone fails or is unplugged, opens the next available microphone. Calls
 * `onLost` if no microphone works. When the signal is aborted, only closes the microphone. Never
 * rejects.
 */
async function replaceMicrophoneWhenItEnds(
  firstMicrophone: RunningMicrophone,
  { signal, onSound, onLost }: MicrophoneOptions,
): Promise<void> {
  let microphone = firstMicrophone;
  let failuresInARow = 0;
  for (;;) {
    const openedAt = performance.now();
    await waitForEnd(microphone.track, signal);
    microphone.close();
    if (signal.aborted) return;
    const hasWorked = performance.now() - openedAt >= MIN_HEALTHY_MICROPHONE_UPTIME_MS;
    failuresInARow = hasWorked ? 0 : failuresInARow + 1;
    if (failuresInARow >= MAX_MICROPHONE_FAILURES_IN_A_ROW) break;
    const nextMicrophone = await startMicrophone(onSound).catch(() => undefined);
    if (!nextMicrophone) break;
    microphone = nextMicrophone;
  }
  if (!signal.aborted) onLost();
}

/**
 * Opens the microphone. If the microphone fails or is unplugged, opens the next available
 * microphone. Calls `onLost` only if no microphone works.
 */
export const listenToMicrophone: ListenToMicrophone = async (options) => {
  const microphone = await startMicrophone(options.onSound);
  void replaceMicrophoneWhenItEnds(microphone, options);
};
