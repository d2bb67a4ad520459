import type { ListenToMicrophone, MicrophoneOptions } from './deviceTypes';
import { nativeCallSound, type MicrophoneStream } from './nativeCallSound';

/** Whether the device filters the role's voice out of the microphone's sound. Phones do not. */
export const HAS_ECHO_CANCELLATION = false;

/** How often to check whether the microphone still sends samples. */
const CHECK_INTERVAL_MS = 250;
/**
 * If the microphone sends no samples for this long, it has failed. A working microphone sends zeros
 * in a quiet room.
 */
const STREAM_TIMEOUT_MS = 1000;
/** The minimum time between two restarts, because each restart also interrupts the role's voice. */
const RESTART_INTERVAL_MS = 3000;
/** A stream that breaks earlier than this counts as unstable. */
const STABLE_AFTER_MS = 10_000;
/** Give up after this many consecutive unstable streams. */
const MAX_UNSTABLE_STREAMS = 3;
/**
 * Give up after this many consecutive failed restarts, which take about a minute. Most phone calls
 * are shorter.
 */
const MAX_FAILED_RESTARTS = 20;

async function openStream(onSound: MicrophoneOptions['onSound']): Promise<MicrophoneStream> {
  // Do not use the microphone of `expo-audio`: it silences the role's voice on iPhones, and
  // disables the earpiece on Android.
  const stream = new nativeCallSound!.Microphone();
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

function closeStream(stream?: MicrophoneStream): void {
  stream?.stop();
  stream?.release();
}

/** Detects from the arriving samples whether the microphone still works. */
class StreamMonitor {
  private silentForMs = 0;
  private openForMs = 0;
  private unstableStreams = 0;
  private failedRestarts = 0;

  recordSound(): void {
    this.silentForMs = 0;
  }

  recordRestart({ hasFailed }: { hasFailed: boolean }): void {
    this.failedRestarts = hasFailed ? this.failedRestarts + 1 : 0;
    this.openForMs = 0;
  }

  /** Call this every `CHECK_INTERVAL_MS`. `isOpen` is false after a failed restart. */
  check({ isOpen }: { isOpen: boolean }): 'wait' | 'restart' | 'giveUp' {
    this.silentForMs += CHECK_INTERVAL_MS;
    this.openForMs += CHECK_INTERVAL_MS;
    const isBroken = this.silentForMs >= STREAM_TIMEOUT_MS;
    if (!isBroken || this.openForMs < RESTART_INTERVAL_MS) return 'wait';

    const wasStable = this.openForMs >= STABLE_AFTER_MS;
    if (isOpen) this.unstableStreams = wasStable ? 1 : this.unstableStreams + 1;
    const shouldGiveUp =
      this.unstableStreams >= MAX_UNSTABLE_STREAMS || this.failedRestarts >= MAX_FAILED_RESTARTS;
    return shouldGiveUp ? 'giveUp' : 'restart';
  }
}

/**
 * Opens the microphone, and restarts it when it stops sending samples. After an alarm or a phone
 * call, iPhones end the stream without an event.
 */
export const listenToMicrophone: ListenToMicrophone = async ({ signal, onSound, onLost }) => {
  const monitor = new StreamMonitor();
  let isRestarting = false;
  const handleSound: typeof onSound = (samples, sampleRate) => {
    monitor.recordSound();
    if (!signal.aborted) onSound(samples, sampleRate);
  };

  let stream: MicrophoneStream | undefined = await openStream(handleSound);
  // If the call has ended while the microphone was opening, close the microphone now. Before it was
  // open, it could not be closed.
  if (signal.aborted) {
    closeStream(stream);
    return;
  }

  /** Never rejects: `monitor` counts the failures. */
  async function restart(): Promise<void> {
    isRestarting = true;
    let hasFailed = false;
    try {
      closeCurrentStream();
      const newStream = await openStream(handleSound);
      if (signal.aborted) closeStream(newStream);
      else stream = newStream;
    } catch {
      hasFailed = true;
    } finally {
      isRestarting = false;
      monitor.recordRestart({ hasFailed });
    }
  }

  function closeCurrentStream(): void {
    const closing = stream;
    stream = undefined;
    closeStream(closing);
  }

  function end(): void {
    clearInterval(checkTimer);
    closeCurrentStream();
  }

  function checkStream(): void {
    // Never run two restarts at once, because one of the streams would stay open.
    if (isRestarting) return;
    const nextStep = monitor.check({ isOpen: stream !== undefined });
    if (nextStep === 'restart') void restart();
    if (nextStep !== 'giveUp') return;
    end();
    onLost();
  }

  const checkTimer = setInterval(checkStream, CHECK_INTERVAL_MS);
  signal.addEventListener('abort', end);
};
