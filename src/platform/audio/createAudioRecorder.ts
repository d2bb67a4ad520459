import { files } from '../files';
import { createId } from '../ids';
import {
  createRecorderForMicrophone,
  type MicrophoneHandle,
  type RunningRecording,
} from './createRecorderForMicrophone';
import { startMicrophoneStream } from './startMicrophoneStream';
import type { CreateAudioRecorder } from './types';

/** Formats in order of preference. Only some browsers can encode AAC. */
const RECORDING_FORMATS = [
  { mimeType: 'audio/mp4;codecs=mp4a.40.2', extension: 'm4a' },
  { mimeType: 'audio/webm;codecs=opus', extension: 'webm' },
  { mimeType: 'audio/mp4', extension: 'm4a' },
];

/** Writes a sound into the cache, and returns its URI. */
async function saveSound(sound: Blob, extension: string): Promise<string> {
  const blobUrl = URL.createObjectURL(sound);
  const uri = `${files.cacheDirectory}recording-${createId()}.${extension}`;
  try {
    await files.copy(blobUrl, uri);
    return uri;
  } finally {
    URL.revokeObjectURL(blobUrl);
  }
}

/** Resolves when the recorder has stopped, and all its sound has arrived. */
async function stopRecorder(recorder: MediaRecorder): Promise<void> {
  if (recorder.state !== 'recording') return;
  const hasStopped = new Promise((resolve) => recorder.addEventListener('stop', resolve));
  recorder.stop();
  await hasStopped;
}

/** Opens the microphone. Rejects if the user denies access, or if the browser cannot record. */
async function connectMicrophone(): Promise<MicrophoneHandle> {
  const format = RECORDING_FORMATS.find(({ mimeType }) => MediaRecorder.isTypeSupported(mimeType));
  if (!format) throw new Error('The browser cannot record sound');
  const microphone = await startMicrophoneStream();
  try {
    const options = { mimeType: format.mimeType, audioBitsPerSecond: 32_000 };
    const recorder = new MediaRecorder(microphone.stream, options);
    return {
      startRecording: () => startRecording(microphone, recorder, format.extension),
      close: microphone.close,
    };
  } catch (error) {
    microphone.close();
    throw error;
  }
}

function startRecording(
  microphone: Awaited<ReturnType<typeof startMicrophoneStream>>,
  recorder: MediaRecorder,
  extension: string,
): RunningRecording {
  const chunks: Blob[] = [];
  recorder.addEventListener('dataavailable', ({ data }) => chunks.push(data));
  recorder.start();
  // Do not use `Date.now()`, because the duration would be wrong if the user changed the device's
  // clock.
  const startedAt = performance.now();

  async function stop(): Promise<void> {
    try {
      await stopRecorder(recorder);
    } finally {
      microphone.close();
    }
  }

  return {
    getStatus: () => ({
      duration: performance.now() - startedAt,
      level: microphone.getLevel(),
    }),
    async finish(duration) {
      await stop();
      const sound = new Blob(chunks, { type: recorder.mimeType });
      if (sound.size === 0) return undefined;
      return { uri: await saveSound(sound, extension), duration };
    },
    discard: stop,
  };
}

export const createAudioRecorder: CreateAudioRecorder = () =>
  createRecorderForMicrophone(connectMicrophone);
