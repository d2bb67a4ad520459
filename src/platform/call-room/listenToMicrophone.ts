import { VOICE_SAMPLE_RATE } from './createAudioFrameSplitter';
import type { ListenToMicrophone, MicrophoneOptions } from './deviceTypes';

/**
 * Browsers remove the role's voice, which comes from the loudspeaker, from the microphone's sound.
 */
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
function createMicrophoneSource(
  stream: MediaStream,
  options?: AudioContextOptions,
): MediaStreamAudioSourceNode {
  const context = new AudioContext(options);
  try {
    return context.createMediaStreamSource(stream);
  } catch (error) {
    void context.close();
    throw error;
  }
}

function createSourceWithVoiceSampleRate(stream: MediaStream): MediaStreamAudioSourceNode {
  try {
    return createMicrophoneSource(stream, { sampleRate: VOICE_SAMPLE_RATE });
  } catch {
    // Older versions of Firefox do not support a sample rate that differs from the microphone's, so
    // use the default one. `createAudioFrameSplitter` converts the samples.
    return createMicrophoneSource(stream);
  }
}

/** Passes the sound of a microphone to `onSound`, until its audio context is closed. */
async function forwardMicrophoneSound(
  source: MediaStreamAudioSourceNode,
  onSound: MicrophoneOptions['onSound'],
): Promise<void> {
  const context = source.context as AudioContext;
  await loadWorklet(context);
  const worklet = new AudioWorkletNode(context, 'listener', {
    numberOfOutputs: 0,
    channelCount: 1,
    channelCountMode: 'explicit',
  });
  const { sampleRate } = context;
  worklet.port.onmessage = ({ data }: MessageEvent<Float32Array>) => onSound(data, sampleRate);
  source.connect(worklet);
}

/**
 * If the microphone stops within this time after opening, this counts as a failure. The recorded
 * sound cannot show a failure, because browsers send silence for a failed microphone.
 */
const MIN_HEALTHY_MICROPHONE_UPTIME_MS = 3000;
/** After this many failed microphones in a row, the app tries no further microphone. */
const MAX_MICROPHONE_FAILURES_IN_A_ROW = 5;

/**
 * Opens the microphone. If the microphone fails or is unplugged, opens the next available
 * microphone. Calls `onLost` only if no microphone works.
 */
export const listenToMicrophone: ListenToMicrophone = (options) => openMicrophone(options, 0);

/**
 * Opens a microphone, and opens another one if it stops working. `previousFailureCount` is the
 * number of microphones that have just failed in a row. After too many failures, calls `onLost`.
 */
async function openMicrophone(
  options: MicrophoneOptions,
  previousFailureCount: number,
): Promise<void> {
  const { signal, onSound, onLost } = options;
  const stream = await navigator.mediaDevices.getUserMedia({
    audio: { channelCount: 1, echoCancellation: true, noiseSuppression: true },
  });
  const openedAt = performance.now();
  /** Undefined until the samples are read from the stream. */
  let context: AudioContext | undefined;

  function close(): void {
    signal.removeEventListener('abort', close);
    stream.getTracks().forEach((track) => track.stop());
    if (context && context.state !== 'closed') void context.close();
  }

  /**
   * Opens the microphone that is still available, for example after the user has unplugged a
   * headset.
   */
  function switchMicrophone(): void {
    close();
    const hasWorked = performance.now() - openedAt >= MIN_HEALTHY_MICROPHONE_UPTIME_MS;
    const failedMicrophones = hasWorked ? 0 : previousFailureCount + 1;
    if (failedMicrophones >= MAX_MICROPHONE_FAILURES_IN_A_ROW) onLost();
    else openMicrophone(options, failedMicrophones).catch(onLost);
  }

  if (signal.aborted) {
    close();
    return;
  }
  signal.addEventListener('abort', close);
  try {
    const source = createSourceWithVoiceSampleRate(stream);
    context = source.context as AudioContext;
    await forwardMicrophoneSound(source, onSound);
  } catch (error) {
    close();
    throw error;
  }

  const [track] = stream.getAudioTracks();
  // Open another microphone if this one fails or is unplugged. The event does not fire when the app
  // itself closes the microphone.
  track?.addEventListener('ended', switchMicrophone);
  const hasFailedAlready = track?.readyState === 'ended' && !signal.aborted;
  if (hasFailedAlready) switchMicrophone();
}
