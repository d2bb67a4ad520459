import type { ListenToMicrophone, MicrophoneOptions } from './deviceTypes';
import { nativeCallSound, type MicrophoneStream } from './nativeCallSound';

/**
 * Phones do not remove the role's voice, which the loudspeaker plays, from the microphone's sound.
 */
export const CANCELS_ECHO = false;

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

/**
 * Opens the microphone, and restarts it whenever it sends no more samples. After an alarm or a
 * phone call, iPhones end the stream without an event.
 */
export const listenToMicrophone: ListenToMicrophone = async ({ signal, onSound, onLost }) => {
  let silentForMs = 0;
  let openForMs = 0;
  let unstableStreams = 0;
  let failedRestarts = 0;
  let isRestarting = false;
  const handleSound: typeof onSound = (samples, sampleRate) => {
    silentForMs = 0;
    if (!signal.aborted) onSound(samples, sampleRate);
  };

  let stream: MicrophoneStream | undefined = await openStream(handleSound);
  // The call has ended while the microphone was opening. It can only be closed now.
  if (signal.aborted) {
    closeStream(stream);
    return;
  }

  async function restart(): Promise<void> {
    isRestarting = true;
    try {
      closeCurrentStream();
      const newStream = await openStream(handleSound);
      if (signal.aborted) {
        closeStream(newStream);
        return;
      }
      stream = newStream;
      failedRestarts = 0;
    } catch {
      failedRestarts += 1;
    } finally {
      isRestarting = false;
      openForMs = 0;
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
    silentForMs += CHECK_INTERVAL_MS;
    openForMs += CHECK_INTERVAL_MS;
    const isBroken = silentForMs >= STREAM_TIMEOUT_MS;
    // Never run two restarts at once, because one of the streams would stay open.
    const canRestart = !isRestarting && openForMs >= RESTART_INTERVAL_MS;
    if (!isBroken || !canRestart) return;

    const wasStable = openForMs >= STABLE_AFTER_MS;
    if (stream) unstableStreams = wasStable ? 1 : unstableStreams + 1;
    if (unstableStreams < MAX_UNSTABLE_STREAMS && failedRestarts < MAX_FAILED_RESTARTS) {
      void restart();
      return;
    }
    end();
    onLost();
  }

  const checkTimer = setInterval(checkStream, CHECK_INTERVAL_MS);
  signal.addEventListener('abort', end);
};
