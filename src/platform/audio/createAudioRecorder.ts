import { files } from '../files';
import { createId } from '../ids';
import { createObservable } from './createObservable';
import { IDLE } from './initialStates';
import { takeMicrophone } from './takeMicrophone';
import type { CreateAudioRecorder, Recording } from './types';

/** Milliseconds between two looks at the time and the level. */
const LOOK_EVERY = 100;

/** The first that the browser can make counts; only some can make AAC. */
const FORMATS = [
  { mimeType: 'audio/mp4;codecs=mp4a.40.2', extension: 'm4a' },
  { mimeType: 'audio/webm;codecs=opus', extension: 'webm' },
  { mimeType: 'audio/mp4', extension: 'm4a' },
];

async function store(sound: Blob, extension: string): Promise<string> {
  const address = URL.createObjectURL(sound);
  const uri = `${files.cacheDirectory}recording-${createId()}.${extension}`;
  try {
    await files.copy(address, uri);
    return uri;
  } finally {
    URL.revokeObjectURL(address);
  }
}

export const createAudioRecorder: CreateAudioRecorder = () => {
  const { change, ...state } = createObservable(IDLE);
  let microphone: Awaited<ReturnType<typeof takeMicrophone>> | undefined;
  let recorder: MediaRecorder | undefined;
  let extension = '';
  let chunks: Blob[] = [];
  let startedAt = 0;
  let looks: ReturnType<typeof setInterval> | undefined;
  let isReleased = false;

  /** Resolves when the last of the sound has come. */
  async function halt(): Promise<void> {
    clearInterval(looks);
    if (recorder?.state === 'recording') {
      const hasStopped = new Promise((resolve) => recorder?.addEventListener('stop', resolve));
      recorder.stop();
      change({ isRecording: false, level: 0, duration: Date.now() - startedAt });
      await hasStopped;
    }
    microphone?.close();
  }

  function look(): void {
    change({ duration: Date.now() - startedAt, level: microphone?.getLevel() ?? 0 });
  }

  return {
    ...state,
    async prepare() {
      await halt();
      const format = FORMATS.find(({ mimeType }) => MediaRecorder.isTypeSupported(mimeType));
      if (!format) throw new Error('The browser cannot record sound');
      if (isReleased) return;
      microphone = await takeMicrophone();
      if (isReleased) return microphone.close();
      const options = { mimeType: format.mimeType, audioBitsPerSecond: 32_000 };
      recorder = new MediaRecorder(microphone.stream, options);
      recorder.addEventListener('dataavailable', ({ data }) => chunks.push(data));
      extension = format.extension;
      chunks = [];
      change(IDLE);
    },
    start() {
      if (recorder?.state !== 'inactive') return;
      recorder.start();
      startedAt = Date.now();
      looks = setInterval(look, LOOK_EVERY);
      change({ isRecording: true });
    },
    async stop(): Promise<Recording | undefined> {
      await halt();
      const sound = new Blob(chunks, { type: recorder?.mimeType });
      recorder = undefined;
      chunks = [];
      if (sound.size === 0) return undefined;
      return { uri: await store(sound, extension), duration: state.getState().duration };
    },
    release() {
      isReleased = true;
      void halt();
    },
  };
};
