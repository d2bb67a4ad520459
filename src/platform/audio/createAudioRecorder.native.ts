import {
  AudioModule,
  AudioQuality,
  IOSOutputFormat,
  type NativeAudioModule,
  type RecordingOptions,
} from 'expo-audio';
import { Platform } from 'react-native';
import { createRecorderForMicrophone, type MicrophoneHandle } from './createRecorderForMicrophone';
import { convertDecibelsToVolumeFraction } from './convertDecibelsToVolumeFraction';
import type { CreateAudioRecorder } from './types';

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
  isMeteringEnabled: true,
  ...PLATFORM_RECORDING_OPTIONS,
} as Partial<RecordingOptions>;

/**
 * Resolves when the last recorder has released the microphone. Wait for this before opening the
 * microphone again.
 */
let lastRelease: Promise<unknown> = Promise.resolve();

/**
 * Ends a recording, and resolves to the URI of its file. Releases the microphone even if stopping
 * fails.
 */
async function stopAndRelease(recorder: NativeRecorder): Promise<string | null> {
  try {
    await recorder.stop();
    return recorder.uri;
  } finally {
    recorder.release();
  }
}

/**
 * Opens the microphone with a new native recorder. Do not reuse native recorders:
 * - Android cannot prepare a recorder again that was prepared but never started.
 * - iPhones automatically start a prepared recorder when the user returns to the app.
 * - iPhones write all recordings of a recorder into the same file.
 */
async function connectMicrophone(): Promise<MicrophoneHandle> {
  await lastRelease;
  const recorder = new nativeAudio.AudioRecorder(RECORDING_OPTIONS);
  try {
    await recorder.prepareToRecordAsync();
  } catch (error) {
    recorder.release();
    throw error;
  }

  function stop(): Promise<string | null> {
    const stopping = stopAndRelease(recorder);
    lastRelease = stopping.catch(() => undefined);
    return stopping;
  }

  return {
    startRecording() {
      recorder.record();
      return {
        getStatus() {
          const { durationMillis, metering } = recorder.getStatus();
          return {
            duration: durationMillis,
            level: convertDecibelsToVolumeFraction(metering ?? -Infinity),
          };
        },
        async finish(duration) {
          const uri = await stop();
          return uri && duration > 0 ? { uri, duration } : undefined;
        },
        async discard() {
          await stop();
        },
      };
    },
    close: () => recorder.release(),
  };
}

export const createAudioRecorder: CreateAudioRecorder = () =>
  createRecorderForMicrophone(connectMicrophone);
