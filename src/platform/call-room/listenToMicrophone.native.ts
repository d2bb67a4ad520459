import { AudioModule, type NativeAudioModule } from 'expo-audio';
import { SAMPLE_RATE } from './createFrameCutter';
import type { ListenToMicrophone } from './deviceTypes';

/** What comes out of the loudspeaker comes back in through the microphone. */
export const CANCELS_ECHO = false;

// Its type is the browser's where the web app's files are checked.
const native = AudioModule as unknown as NativeAudioModule;

export const listenToMicrophone: ListenToMicrophone = async ({ signal, onSound }) => {
  const stream = new native.AudioStream({
    sampleRate: SAMPLE_RATE,
    channels: 1,
    encoding: 'float32',
  });
  stream.addListener('audioStreamBuffer', ({ data, sampleRate }) => {
    if (!signal.aborted) onSound(new Float32Array(data), sampleRate);
  });
  const close = () => {
    stream.stop();
    stream.release();
  };
  try {
    await stream.start();
  } catch (error) {
    stream.release();
    throw error;
  }
  // Before it runs it cannot be stopped.
  if (signal.aborted) close();
  else signal.addEventListener('abort', close);
};
