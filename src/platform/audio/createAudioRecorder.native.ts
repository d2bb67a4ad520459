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
import type { CreateAudioRecorder } from './types';

/** Milliseconds between two looks at the time and the level. */
const LOOK_EVERY = 100;

// Its type is the browser's where the web app's files are checked.
const native = AudioModule as unknown as NativeAudioModule;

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

export const createAudioRecorder: CreateAudioRecorder = ({ maxDuration = Infinity } = {}) => {
  const { change, ...state } = createObservable(IDLE);
  const recorder = new native.AudioRecorder(SPEECH);
  let looks: ReturnType<typeof setInterval> | undefined;
  let stopping: Promise<void> | undefined;

  /** Once for each recording, whoever asks first. */
  function halt(): Promise<void> {
    clearInterval(looks);
    if (!state.getState().isRecording) return stopping ?? Promise.resolve();
    const { durationMillis } = recorder.getStatus();
    change({ isRecording: false, level: 0, duration: durationMillis });
    stopping = recorder.stop();
    return stopping;
  }

  function look(): void {
    const { durationMillis, metering } = recorder.getStatus();
    change({ duration: durationMillis, level: toLevel(metering ?? -Infinity) });
    if (durationMillis >= maxDuration) halt().catch(() => undefined);
  }

  return {
    ...state,
    async prepare() {
      await halt();
      stopping = undefined;
      await recorder.prepareToRecordAsync();
      change(IDLE);
    },
    start() {
      recorder.record();
      looks = setInterval(look, LOOK_EVERY);
      change({ isRecording: true });
    },
    async stop() {
      await halt();
      const { duration } = state.getState();
      return recorder.uri && duration > 0 ? { uri: recorder.uri, duration } : undefined;
    },
    release() {
      void halt()
        .catch(() => undefined)
        .then(() => recorder.release());
    },
  };
};
