import {
  AudioModule,
  AudioQuality,
  IOSOutputFormat,
  type NativeAudioModule,
  type RecordingOptions,
} from 'expo-audio';
import { Platform } from 'react-native';
import { createObservable } from './createObservable';
import { IDLE } from './initialStates';
import { toLevel } from './toLevel';
import type { CreateAudioRecorder, Recording } from './types';

/** Milliseconds between two looks at the time and the level. */
const LOOK_EVERY = 100;

// Its type is the browser's where the web app's files are checked.
const native = AudioModule as unknown as NativeAudioModule;
type NativeRecorder = InstanceType<NativeAudioModule['AudioRecorder']>;

const SPEECH = {
  extension: '.aac',
  sampleRate: 16_000,
  numberOfChannels: 1,
  bitRate: 32_000,
  isMeteringEnabled: true,
  // The native class takes the fields of its own platform beside the common ones.
  ...(Platform.OS === 'ios'
    ? { outputFormat: IOSOutputFormat.MPEG4AAC, audioQuality: AudioQuality.LOW }
    : { outputFormat: 'mpeg4', audioEncoder: 'aac' }),
} as Partial<RecordingOptions>;

/**
 * Each recording has a native recorder of its own. One that was prepared and never began would be
 * refused by Android the next time, and would begin by itself on an iPhone that comes back to the
 * app; and iPhones write all recordings of one recorder into the same file.
 */
export const createAudioRecorder: CreateAudioRecorder = () => {
  const { change, ...state } = createObservable(IDLE);
  let recorder: NativeRecorder | undefined;
  let looks: ReturnType<typeof setInterval> | undefined;
  let ending: Promise<unknown> = Promise.resolve();
  let isReleased = false;

  async function finish(own: NativeRecorder): Promise<Recording | undefined> {
    try {
      if (!state.getState().isRecording) return undefined;
      const { durationMillis: duration } = own.getStatus();
      change({ isRecording: false, level: 0, duration });
      await own.stop();
      return own.uri && duration > 0 ? { uri: own.uri, duration } : undefined;
    } finally {
      own.release();
    }
  }

  /** Lets the microphone go. Whoever asks first gets the recording. */
  async function halt(): Promise<Recording | undefined> {
    clearInterval(looks);
    const own = recorder;
    recorder = undefined;
    if (!own) return undefined;
    const finishing = finish(own);
    ending = finishing.catch(() => undefined);
    return finishing;
  }

  function look(own: NativeRecorder): void {
    const { durationMillis, metering } = own.getStatus();
    change({ duration: durationMillis, level: toLevel(metering ?? -Infinity) });
  }

  return {
    ...state,
    async prepare() {
      await halt();
      await ending;
      if (isReleased) return;
      const own = new native.AudioRecorder(SPEECH);
      try {
        await own.prepareToRecordAsync();
      } catch (error) {
        own.release();
        throw error;
      }
      if (isReleased) return own.release();
      recorder = own;
      change(IDLE);
    },
    start() {
      const own = recorder;
      if (!own) return;
      own.record();
      looks = setInterval(() => look(own), LOOK_EVERY);
      change({ isRecording: true });
    },
    stop: halt,
    release() {
      isReleased = true;
      halt().catch(() => undefined);
    },
  };
};
