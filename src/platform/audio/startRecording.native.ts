import {
  AudioModule,
  AudioQuality,
  IOSOutputFormat,
  type NativeAudioModule,
  type RecordingOptions,
} from 'expo-audio';
import { Platform } from 'react-native';
import type { Recording, StartRecording } from './types';

// The library declares the type of `AudioModule` only for browsers, so cast it to the native type.
const nativeAudio = AudioModule as unknown as NativeAudioModule;
type NativeRecorder = InstanceType<NativeAudioModule['AudioRecorder']>;

// The recording options that differ between platforms. The native recorder reads them from the top
// level of its options, although the library's type declares them inside `ios` and `android`.
const PLATFORM_RECORDING_OPTIONS =
  Platform.OS === 'ios'
    ? { outputFormat: IOSOutputFormat.MPEG4AAC, audioQuality: AudioQuality.LOW }
    : { outputFormat: 'mpeg4', audioEncoder: 'aac' };
const RECORDING_OPTIONS = {
  // Do not correct this extension, although the files are MPEG-4. The app sends it to the server as
  // the format of the recording.
  extension: '.aac',
  sampleRate: 16_000,
  numberOfChannels: 1,
  bitRate: 32_000,
  ...PLATFORM_RECORDING_OPTIONS,
} as Partial<RecordingOptions>;

/** Ends a recording. Releases the microphone even if stopping fails. */
async function stopAndRelease(recorder: NativeRecorder): Promise<Recording | undefined> {
  try {
    // Read the duration first, because phones reset it when the recording ends.
    const { durationMillis: duration } = recorder.getStatus();
    await recorder.stop();
    const { uri } = recorder;
    return uri && duration > 0 ? { uri, duration } : undefined;
  } finally {
    recorder.release();
  }
}

/** Settles when the previous recording has released the microphone. */
let previousStop: Promise<unknown> = Promise.resolve();

/**
 * Records on phones, each time with a new native recorder. Do not reuse native recorders:
 * - Android cannot prepare a recorder again that was prepared but never started.
 * - iPhones automatically start a prepared recorder when the user returns to the app.
 * - iPhones write all recordings of a recorder into the same file.
 */
export const startRecording: StartRecording = async (signal) => {
  await previousStop;
  const recorder = new nativeAudio.AudioRecorder(RECORDING_OPTIONS);
  try {
    await recorder.prepareToRecordAsync();
    if (signal.aborted) {
      recorder.release();
      return undefined;
    }
    recorder.record();
  } catch (error) {
    recorder.release();
    throw error;
  }
  return {
    getDuration: () => recorder.getStatus().durationMillis,
    stop() {
      const result = stopAndRelease(recorder);
      previousStop = result.catch(() => undefined);
      return result;
    },
  };
};
