import { SAMPLE_RATE } from './createFrameCutter';
import type { ListenToMicrophone } from './deviceTypes';

/** The browser itself takes the role's voice out of the microphone's sound. */
export const CANCELS_ECHO = true;

/** Runs beside the page, which gets a tenth of a second at a time. */
const LISTENER = `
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

async function addListener({ audioWorklet }: AudioContext): Promise<void> {
  const address = URL.createObjectURL(new Blob([LISTENER], { type: 'text/javascript' }));
  try {
    await audioWorklet.addModule(address);
  } finally {
    URL.revokeObjectURL(address);
  }
}

function createSource(stream: MediaStream): MediaStreamAudioSourceNode {
  const context = new AudioContext({ sampleRate: SAMPLE_RATE });
  try {
    return context.createMediaStreamSource(stream);
  } catch {
    // Older Firefoxes take a microphone at no other rate than its own.
    void context.close();
    return new AudioContext().createMediaStreamSource(stream);
  }
}

export const listenToMicrophone: ListenToMicrophone = async (use) => {
  const { signal, onSound, onLost } = use;
  const stream = await navigator.mediaDevices.getUserMedia({
    audio: { channelCount: 1, echoCancellation: true, noiseSuppression: true },
  });
  let context: AudioContext | undefined;
  const close = () => {
    stream.getTracks().forEach((track) => track.stop());
    if (context && context.state !== 'closed') void context.close();
  };
  if (signal.aborted) return close();
  signal.addEventListener('abort', close);
  stream.getAudioTracks()[0]?.addEventListener('ended', () => {
    close();
    // Another one may be there.
    listenToMicrophone(use).catch(onLost);
  });

  try {
    const source = createSource(stream);
    context = source.context as AudioContext;
    await addListener(context);
    const listener = new AudioWorkletNode(context, 'listener', {
      numberOfOutputs: 0,
      channelCount: 1,
      channelCountMode: 'explicit',
    });
    const { sampleRate } = context;
    listener.port.onmessage = ({ data }: MessageEvent<Float32Array>) => onSound(data, sampleRate);
    source.connect(listener);
  } catch (error) {
    close();
    throw error;
  }
};
