import { VOICE_SAMPLE_RATE } from './createFrameSplitter';
import type { ListenToMicrophone, MicrophoneOptions } from './deviceTypes';

/** Whether the device removes the role's voice from the sound of the microphone. Browsers do. */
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

function createMicrophoneSource(stream: MediaStream): MediaStreamAudioSourceNode {
  const context = new AudioContext({ sampleRate: VOICE_SAMPLE_RATE });
  try {
    return context.createMediaStreamSource(stream);
  } catch {
    // Older versions of Firefox throw here, because they do not support a sample rate that differs
    // from the microphone's. Use the default sample rate instead.
    void context.close();
    return new AudioContext().createMediaStreamSource(stream);
  }
}

/** Passes the sound of a microphone to `onSound`, until its audio context is closed. */
async function forwardSamples(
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
 * Opens the microphone. If that microphone fails or is unplugged, opens another one. Calls `onLost`
 * only if no other one can be opened.
 */
export const listenToMicrophone: ListenToMicrophone = async (options) => {
  const { signal, onSound, onLost } = options;
  const stream = await navigator.mediaDevices.getUserMedia({
    audio: { channelCount: 1, echoCancellation: true, noiseSuppression: true },
  });
  /** Undefined until the samples are read from the stream. */
  let context: AudioContext | undefined;

  function close(): void {
    signal.removeEventListener('abort', close);
    stream.getTracks().forEach((track) => track.stop());
    if (context && context.state !== 'closed') void context.close();
  }

  /** Opens the remaining microphone, for example after the user has unplugged a headset. */
  function switchMicrophone(): void {
    close();
    listenToMicrophone(options).catch(onLost);
  }

  if (signal.aborted) {
    close();
    return;
  }
  signal.addEventListener('abort', close);
  // The browser fires this event if the microphone fails or is unplugged, but not after `close`.
  stream.getAudioTracks()[0]?.addEventListener('ended', switchMicrophone);

  try {
    const source = createMicrophoneSource(stream);
    context = source.context as AudioContext;
    await forwardSamples(source, onSound);
  } catch (error) {
    close();
    throw error;
  }
};
