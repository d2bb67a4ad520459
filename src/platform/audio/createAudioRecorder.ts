import { files } from '../files';
import { createId } from '../ids';
import { createObservable } from './createObservable';
import { INITIAL_RECORDER_STATE } from './initialStates';
import { requestMicrophone } from './requestMicrophone';
import type { CreateAudioRecorder, Recording } from './types';

/** How often the recorder updates its duration and level. */
const STATUS_INTERVAL_MS = 100;

/** Formats in order of preference. Only some browsers can encode AAC. */
const RECORDING_FORMATS = [
  { mimeType: 'audio/mp4;codecs=mp4a.40.2', extension: 'm4a' },
  { mimeType: 'audio/webm;codecs=opus', extension: 'webm' },
  { mimeType: 'audio/mp4', extension: 'm4a' },
];

interface RecordedSound {
  content: Blob;
  extension: string;
  /** In milliseconds. */
  duration: number;
}

/** Writes a sound into the cache, and returns its URL. */
async function saveSound({ content, extension }: RecordedSound): Promise<string> {
  const blobUrl = URL.createObjectURL(content);
  const uri = `${files.cacheDirectory}recording-${createId()}.${extension}`;
  try {
    await files.copy(blobUrl, uri);
    return uri;
  } finally {
    URL.revokeObjectURL(blobUrl);
  }
}

/** One recording, from the opening of the microphone to the end. */
interface ActiveRecording {
  microphone: Awaited<ReturnType<typeof requestMicrophone>>;
  recorder: MediaRecorder;
  extension: string;
  /** The recorded sound. Complete when the recorder has fired its `stop` event. */
  chunks: Blob[];
  startedAt: number;
}

/** Opens the microphone. Rejects if the user refuses that, or if the browser cannot record. */
async function createRecording(): Promise<ActiveRecording> {
  const format = RECORDING_FORMATS.find(({ mimeType }) => MediaRecorder.isTypeSupported(mimeType));
  if (!format) throw new Error('The browser cannot record sound');
  const microphone = await requestMicrophone();
  try {
    const options = { mimeType: format.mimeType, audioBitsPerSecond: 32_000 };
    const recorder = new MediaRecorder(microphone.stream, options);
    const chunks: Blob[] = [];
    recorder.addEventListener('dataavailable', ({ data }) => chunks.push(data));
    return { microphone, recorder, extension: format.extension, chunks, startedAt: 0 };
  } catch (error) {
    microphone.close();
    throw error;
  }
}

/** Stops a recording and closes its microphone. Resolves when all sound is in `chunks`. */
async function closeRecording({ recorder, microphone }: ActiveRecording): Promise<void> {
  if (recorder.state === 'recording') {
    const hasStopped = new Promise((resolve) => recorder.addEventListener('stop', resolve));
    recorder.stop();
    await hasStopped;
  }
  microphone.close();
}

export const createAudioRecorder: CreateAudioRecorder = () => {
  const { change, ...state } = createObservable(INITIAL_RECORDER_STATE);
  let current: ActiveRecording | undefined;
  let statusTimer: ReturnType<typeof setInterval> | undefined;
  let isReleased = false;

  function updateStatus({ startedAt, microphone }: ActiveRecording): void {
    change({ duration: Date.now() - startedAt, level: microphone.getLevel() });
  }

  /** Closes the microphone. Only the first call after a recording returns the recorded sound. */
  async function endRecording(): Promise<RecordedSound | undefined> {
    clearInterval(statusTimer);
    const ending = current;
    current = undefined;
    if (!ending) return undefined;
    if (ending.recorder.state === 'recording') {
      change({ isRecording: false, level: 0, duration: Date.now() - ending.startedAt });
    }
    // Read the duration now, because the next recording resets it.
    const { duration } = state.getState();
    await closeRecording(ending);
    const content = new Blob(ending.chunks, { type: ending.recorder.mimeType });
    return { content, extension: ending.extension, duration };
  }

  return {
    ...state,
    /**
     * Opens the microphone. Do not call this again before it has settled, because each call would
     * open a microphone.
     */
    async prepare() {
      await endRecording();
      if (isReleased) return;
      const newRecording = await createRecording();
      if (isReleased) {
        await closeRecording(newRecording);
        return;
      }
      current = newRecording;
      change(INITIAL_RECORDER_STATE);
    },
    start() {
      const started = current;
      if (started?.recorder.state !== 'inactive') return;
      started.recorder.start();
      started.startedAt = Date.now();
      statusTimer = setInterval(() => updateStatus(started), STATUS_INTERVAL_MS);
      change({ isRecording: true });
    },
    async stop(): Promise<Recording | undefined> {
      const sound = await endRecording();
      if (!sound || sound.content.size === 0) return undefined;
      return { uri: await saveSound(sound), duration: sound.duration };
    },
    release() {
      isReleased = true;
      void endRecording();
    },
  };
};
