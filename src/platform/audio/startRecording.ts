import { files } from '../files';
import { createId } from '../ids';
import type { StartRecording } from './types';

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

/** Resolves to the recorded sound. */
async function stopRecorder(recorder: MediaRecorder, chunks: Blob[]): Promise<Blob> {
  // The browser may already have ended the recording, for example because the microphone is gone.
  if (recorder.state === 'recording') {
    const hasStopped = new Promise((resolve) => recorder.addEventListener('stop', resolve));
    recorder.stop();
    await hasStopped;
  }
  return new Blob(chunks, { type: recorder.mimeType });
}

/** Records in browsers. */
export const startRecording: StartRecording = async (signal) => {
  const format = RECORDING_FORMATS.find(({ mimeType }) => MediaRecorder.isTypeSupported(mimeType));
  if (!format) throw new Error('The browser cannot record sound');
  const stream = await navigator.mediaDevices.getUserMedia({
    audio: { channelCount: 1, sampleRate: 16_000 },
  });
  const closeMicrophone = () => stream.getTracks().forEach((track) => track.stop());
  if (signal.aborted) {
    closeMicrophone();
    return undefined;
  }

  const chunks: Blob[] = [];
  let recorder: MediaRecorder;
  try {
    const { mimeType } = format;
    recorder = new MediaRecorder(stream, { mimeType, audioBitsPerSecond: 32_000 });
    recorder.addEventListener('dataavailable', ({ data }) => chunks.push(data));
    recorder.start();
  } catch (error) {
    closeMicrophone();
    throw error;
  }
  // Do not use `Date.now()`, because the duration would be wrong if the user changed the device's
  // clock.
  const startedAt = performance.now();
  const getDuration = () => performance.now() - startedAt;

  return {
    getDuration,
    async stop() {
      const duration = getDuration();
      const sound = await stopRecorder(recorder, chunks).finally(closeMicrophone);
      if (sound.size === 0) return undefined;
      return { uri: await saveSound(sound, format.extension), duration };
    },
  };
};
