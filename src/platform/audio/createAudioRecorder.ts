import { files } from '../files';
import { createId } from '../ids';
import { createObservable } from './createObservable';
import { INITIAL_RECORDER_STATE } from './initialStates';
import { createMicrophoneInput } from './createMicrophoneInput';
import type { CreateAudioRecorder, Recording } from './types';

/** How often the recorder updates its duration and level. */
const STATUS_INTERVAL_MS = 100;

/** Formats in order of preference. Only some browsers can encode AAC. */
const RECORDING_FORMATS = [
  { mimeType: 'audio/mp4;codecs=mp4a.40.2', extension: 'm4a' },
  { mimeType: 'audio/webm;codecs=opus', extension: 'webm' },
  { mimeType: 'audio/mp4', extension: 'm4a' },
];

/** Writes a sound into the cache, and returns its URL. */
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

export const createAudioRecorder: CreateAudioRecorder = () => {
  const { change, ...state } = createObservable(INITIAL_RECORDER_STATE);
  let microphone: Awaited<ReturnType<typeof createMicrophoneInput>> | undefined;
  let recorder: MediaRecorder | undefined;
  let extension = '';
  let chunks: Blob[] = [];
  let startedAt = 0;
  let statusTimer: ReturnType<typeof setInterval> | undefined;
  let isReleased = false;

  /** Stops the recording and closes the microphone. Resolves when `chunks` is complete. */
  async function endRecording(): Promise<void> {
    clearInterval(statusTimer);
    if (recorder?.state === 'recording') {
      const hasStopped = new Promise((resolve) => recorder?.addEventListener('stop', resolve));
      recorder.stop();
      change({ isRecording: false, level: 0, duration: Date.now() - startedAt });
      await hasStopped;
    }
    microphone?.close();
  }

  function updateStatus(): void {
    change({ duration: Date.now() - startedAt, level: microphone?.getLevel() ?? 0 });
  }

  return {
    ...state,
    async prepare() {
      await endRecording();
      const format = RECORDING_FORMATS.find(({ mimeType }) =>
        MediaRecorder.isTypeSupported(mimeType),
      );
      if (!format) throw new Error('The browser cannot record sound');
      if (isReleased) return;
      microphone = await createMicrophoneInput();
      if (isReleased) {
        microphone.close();
        return;
      }
      const options = { mimeType: format.mimeType, audioBitsPerSecond: 32_000 };
      recorder = new MediaRecorder(microphone.stream, options);
      recorder.addEventListener('dataavailable', ({ data }) => chunks.push(data));
      extension = format.extension;
      chunks = [];
      change(INITIAL_RECORDER_STATE);
    },
    start() {
      if (recorder?.state !== 'inactive') return;
      recorder.start();
      startedAt = Date.now();
      statusTimer = setInterval(updateStatus, STATUS_INTERVAL_MS);
      change({ isRecording: true });
    },
    async stop(): Promise<Recording | undefined> {
      await endRecording();
      const sound = new Blob(chunks, { type: recorder?.mimeType });
      recorder = undefined;
      chunks = [];
      if (sound.size === 0) return undefined;
      const uri = await saveSound(sound, extension);
      return { uri, duration: state.getState().duration };
    },
    release() {
      isReleased = true;
      void endRecording();
    },
  };
};
