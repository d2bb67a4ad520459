import type { ListenToMicrophone, MicrophoneOptions } from './deviceTypes';
import { callAudioNativeModule, type MicrophoneStream } from '../audio/callAudioNativeModule';
import { MICROPHONE_CHECK_INTERVAL_MS, MicrophoneMonitor } from './MicrophoneMonitor';

/**
 * On phones, the microphone picks up the role's voice from the loudspeaker, and the system does not
 * remove this echo. The app therefore sends silence to the server while the microphone picks up
 * only the role's voice.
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
  stream.stop();
  stream.release();
}

/** A microphone whose stream can be replaced. Stays closed after `signal` is aborted. */
class RestartableMicrophone {
  /** Undefined while the microphone is closed or opening. */
  private stream: MicrophoneStream | undefined;
  /**
   * While this is true, do not call `restart` again. Two restarts at the same time would open two
   * streams, and one of the streams would never be closed.
   */
  isRestarting = false;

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
    this.isRestarting = true;
    try {
      this.close();
      await this.open();
      return true;
    } catch {
      return false;
    } finally {
      this.isRestarting = false;
    }
  }
}

/**
 * Opens the microphone, and restarts it when it stops sending samples. After an alarm or a phone
 * call, iPhones end the stream without an event.
 */
export const listenToMicrophone: ListenToMicrophone = async ({ signal, onSound, onLost }) => {
  const monitor = new MicrophoneMonitor();
  const microphone = new RestartableMicrophone(signal, (samples, sampleRate) => {
    monitor.recordSound();
    if (!signal.aborted) onSound(samples, sampleRate);
  });
  await microphone.open();
  if (signal.aborted) return;

  async function restart(): Promise<void> {
    const hasWorked = await microphone.restart();
    monitor.recordRestart({ hasFailed: !hasWorked });
  }

  const checkTimer = setInterval(() => {
    // There is no sound during a restart, so do not treat the silence as another failure.
    if (microphone.isRestarting) return;
    const nextStep = monitor.check({ isOpen: microphone.isOpen });
    if (nextStep === 'restart') void restart();
    if (nextStep === 'giveUp') {
      clearInterval(checkTimer);
      microphone.close();
      onLost();
    }
  }, MICROPHONE_CHECK_INTERVAL_MS);
  signal.addEventListener('abort', () => clearInterval(checkTimer));
};
