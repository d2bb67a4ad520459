import type { ListenToMicrophone, MicrophoneOptions } from './deviceTypes';
import { callAudioNativeModule, type MicrophoneStream } from '../audio/callAudioNativeModule';
import {
  MICROPHONE_CHECK_INTERVAL_MS,
  MicrophoneFailureDetector,
} from './MicrophoneFailureDetector';

/**
 * Phones do not remove the echo of the role's voice from the loudspeaker. `VoiceSender` therefore
 * sends silence while the microphone picks up only this echo.
 */
export const HAS_ECHO_CANCELLATION = false;

async function openStream(onSound: MicrophoneOptions['onSound']): Promise<MicrophoneStream> {
  if (!callAudioNativeModule) throw new Error('This build lacks the native module for calls');
  // Do not use the microphone of `expo-audio`: it silences the role's voice on iPhones, and
  // disables the earpiece on Android.
  const stream = new callAudioNativeModule.Microphone();
  stream.addListener('audioStreamBuffer', ({ data, sampleRate }) =>
    onSound(new Float32Array(data), sampleRate),
  );
  try {
    await stream.start();
    return stream;
  } catch (error) {
    stream.release();
    throw error;
  }
}

function closeStream(stream: MicrophoneStream): void {
  try {
    stream.stop();
  } finally {
    stream.release();
  }
}

/** A microphone whose stream can be replaced. Stays closed after `signal` is aborted. */
class RestartableMicrophone {
  /** Undefined while the microphone is closed or opening. */
  private stream: MicrophoneStream | undefined;

  constructor(
    private readonly signal: AbortSignal,
    private readonly onSound: MicrophoneOptions['onSound'],
  ) {
    signal.addEventListener('abort', () => this.close());
  }

  get isOpen(): boolean {
    return this.stream !== undefined;
  }

  async open(): Promise<void> {
    const newStream = await openStream(this.onSound);
    // If the signal was aborted while the stream was opening, close the stream now. `close` could
    // not do that, because `this.stream` was not set yet.
    if (this.signal.aborted) closeStream(newStream);
    else this.stream = newStream;
  }

  close(): void {
    const closing = this.stream;
    this.stream = undefined;
    if (closing) closeStream(closing);
  }

  /** Closes the microphone and opens it again. Resolves to whether that worked. Never rejects. */
  async restart(): Promise<boolean> {
    try {
      this.close();
      await this.open();
      return true;
    } catch {
      return false;
    }
  }
}

const delay = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/**
 * Opens the microphone, and restarts it when it stops sending samples. After an alarm or a phone
 * call, iPhones end the stream without an event.
 */
export const listenToMicrophone: ListenToMicrophone = async ({ signal, onSound, onLost }) => {
  const monitor = new MicrophoneFailureDetector();
  const microphone = new RestartableMicrophone(signal, (samples, sampleRate) => {
    monitor.recordSound();
    if (!signal.aborted) onSound(samples, sampleRate);
  });
  await microphone.open();

  async function keepMicrophoneWorking(): Promise<void> {
    for (;;) {
      await delay(MICROPHONE_CHECK_INTERVAL_MS);
      if (signal.aborted) return;
      const nextStep = monitor.check({ isOpen: microphone.isOpen });
      if (nextStep === 'giveUp') {
        microphone.close();
        onLost();
        return;
      }
      if (nextStep === 'restart') {
        // Wait for the restart before the next check, because there is no sound during a restart.
        const hasWorked = await microphone.restart();
        monitor.recordRestart({ hasFailed: !hasWorked });
      }
    }
  }
  void keepMicrophoneWorking();
};
