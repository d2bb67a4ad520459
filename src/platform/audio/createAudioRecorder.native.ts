import {
  AudioModule,
  AudioQuality,
  IOSOutputFormat,
  type NativeAudioModule,
  type RecordingOptions,
} from 'expo-audio';
import { Platform } from 'react-native';
import { createObservable } from './createObservable';
import { INITIAL_RECORDER_STATE } from './initialStates';
import { decibelsToLevel } from './decibelsToLevel';
import type { CreateAudioRecorder, Recording } from './types';

/** How often the recorder updates its duration and level. */
const STATUS_INTERVAL_MS = 100;

// The cast is necessary, because the library declares `AudioModule` only for browsers.
const nativeAudio = AudioModule as unknown as NativeAudioModule;
type NativeRecorder = InstanceType<NativeAudioModule['AudioRecorder']>;

// The recording options that differ between platforms. The native class expects them at the top
// level, beside the common options. The library's type declares them in the objects `ios` and
// `android`, which only the library's hook converts.
const PLATFORM_RECORDING_OPTIONS =
  Platform.OS === 'ios'
    ? { outputFormat: IOSOutputFormat.MPEG4AAC, audioQuality: AudioQuality.LOW }
    : { outputFormat: 'mpeg4', audioEncoder: 'aac' };
const RECORDING_OPTIONS = {
  extension: '.aac',
  sampleRate: 16_000,
  numberOfChannels: 1,
  bitRate: 32_000,
  isMeteringEnabled: true,
  ...PLATFORM_RECORDING_OPTIONS,
} as Partial<RecordingOptions>;

/**
 * Records speech. Creates a new native recorder for each recording, for three reasons:
 * - Android cannot prepare a recorder again that was prepared but never started.
 * - iPhones automatically start a prepared recorder when the user returns to the app.
 * - iPhones write all recordings of a recorder into the same file.
 */
export const createAudioRecorder: CreateAudioRecorder = () => {
  const { change, ...state } = createObservable(INITIAL_RECORDER_STATE);
  let recorder: NativeRecorder | undefined;
  let statusTimer: ReturnType<typeof setInterval> | undefined;
  /**
   * Resolves when the previous recorder has released the microphone. Wait for this before opening
   * the microphone again.
   */
  let lastEnd: Promise<unknown> = Promise.resolve();
  let isReleased = false;

  /** Ends a running recording. Resolves to undefined if the recording is empty. */
  async function finishRecording(ending: NativeRecorder): Promise<Recording | undefined> {
    try {
      // Read the duration first, because `stop` resets it.
      const { durationMillis: duration } = ending.getStatus();
      change({ isRecording: false, level: 0, duration });
      await ending.stop();
      return ending.uri && duration > 0 ? { uri: ending.uri, duration } : undefined;
    } finally {
      ending.release();
    }
  }

  /**
   * Releases the microphone. Only the first call after a recording returns the recording. Rejects
   * if the recording cannot be finished. The microphone is released in this case, too.
   */
  async function stop(): Promise<Recording | undefined> {
    clearInterval(statusTimer);
    const ending = recorder;
    recorder = undefined;
    if (!ending) return undefined;
    const wasStarted = state.getState().isRecording;
    if (!wasStarted) {
      ending.release();
      return undefined;
    }
    const result = finishRecording(ending);
    lastEnd = result.catch(() => undefined);
    return result;
  }

  function updateStatus(current: NativeRecorder): void {
    const { durationMillis, metering } = current.getStatus();
    change({ duration: durationMillis, level: decibelsToLevel(metering ?? -Infinity) });
  }

  return {
    ...state,
    /**
     * Opens the microphone. Do not call this again before it has settled, because each call would
     * open a microphone. Discards a recording that is still running. If that fails, rejects, but
     * the next call works again.
     */
    async prepare() {
      await stop();
      await lastEnd;
      if (isReleased) return;
      const newRecorder = new nativeAudio.AudioRecorder(RECORDING_OPTIONS);
      try {
        await newRecorder.prepareToRecordAsync();
      } catch (error) {
        newRecorder.release();
        throw error;
      }
      if (isReleased) {
        newRecorder.release();
        return;
      }
      recorder = newRecorder;
      change(INITIAL_RECORDER_STATE);
    },
    start() {
      const current = recorder;
      if (!current || state.getState().isRecording) return;
      current.record();
      statusTimer = setInterval(() => updateStatus(current), STATUS_INTERVAL_MS);
      change({ isRecording: true });
    },
    stop,
    release() {
      isReleased = true;
      // Ignore a failure, because the recording is no longer needed.
      stop().catch(() => undefined);
    },
  };
};
