import type { ListenToMicrophone, MicrophoneOptions } from './deviceTypes';
import { nativeCallSound, type MicrophoneStream } from '../audio/nativeCallSound';
import { MICROPHONE_CHECK_INTERVAL_MS, MicrophoneMonitor } from './MicrophoneMonitor';

/** Whether the device filters the role's voice out of the microphone's sound. Phones do not. */
export const HAS_ECHO_CANCELLATION = false;

async function openStream(onSound: MicrophoneOptions['onSound']): Promise<MicrophoneStream> {
  if (!nativeCallSound) throw new Error('This build lacks the native module for calls');
  // Do not use the microphone of `expo-audio`: it silences the role's voice on iPhones, and
  // disables the earpiece on Android.
  const stream = new nativeCallSound.Microphone();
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

/**
 * Opens the microphone, and restarts it when it stops sending samples. After an alarm or a phone
 * call, iPhones end the stream without an event.
 */
export const listenToMicrophone: ListenToMicrophone = async ({ signal, onSound, onLost }) => {
  const monitor = new MicrophoneMonitor();
  /** Undefined while the microphone restarts, and after a failed restart. */
  let stream: MicrophoneStream | undefined;
  let isRestarting = false;

  async function open(): Promise<void> {
    const newStream = await openStream((samples, sampleRate) => {
      monitor.recordSound();
      if (!signal.aborted) onSound(samples, sampleRate);
    });
    // If the call has ended in the meantime, close the microphone now. Before it was open, it could
    // not be closed.
    if (signal.aborted) closeStream(newStream);
    else stream = newStream;
  }

  function close(): void {
    const closing = stream;
    stream = undefined;
    if (closing) closeStream(closing);
  }

  /**
   * Closes the microphone and opens it again. Never rejects, but reports a failure to `monitor`.
   */
  async function restart(): Promise<void> {
    isRestarting = true;
    let hasFailed = false;
    try {
      close();
      await open();
    } catch {
      hasFailed = true;
    } finally {
      isRestarting = false;
      monitor.recordRestart({ hasFailed });
    }
  }

  await open();
  if (signal.aborted) {
    // Close the microphone here, too, because the call may have ended right after `open`.
    close();
    return;
  }

  const checkTimer = setInterval(() => {
    // Never run two restarts at once, because one of the streams would stay open.
    if (isRestarting) return;
    const nextStep = monitor.check({ isOpen: stream !== undefined });
    if (nextStep === 'restart') void restart();
    if (nextStep !== 'giveUp') return;
    end();
    onLost();
  }, MICROPHONE_CHECK_INTERVAL_MS);

  function end(): void {
    clearInterval(checkTimer);
    close();
  }
  signal.addEventListener('abort', end);
};
