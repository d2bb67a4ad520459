import type { ListenToMicrophone, MicrophoneUse } from './deviceTypes';
import { nativeCallSound, type MicrophoneStream } from './nativeCallSound';

/** What comes out of the loudspeaker comes back in through the microphone. */
export const CANCELS_ECHO = false;

/** Milliseconds between two looks at whether sound still comes. */
const LOOK_EVERY = 250;
/** Silence is sound too: milliseconds with none at all after which the microphone is lost. */
const LOST_AFTER = 1000;
/** It is opened no more often than this, as each time also interrupts the role. */
const OPEN_EVERY = 3000;
/** One that has brought sound for so many milliseconds works. */
const WORKS_AFTER = 10_000;
/** Microphones in a row that fell silent before that, after which the next one would do so too. */
const MOST_LOSSES = 3;
/** Failures in a row after which nothing is to be hoped for. A short phone call takes fewer. */
const MOST_FAILURES = 20;

async function openStream(onSound: MicrophoneUse['onSound']): Promise<MicrophoneStream> {
  // The library's own silences the role on iPhones, and costs an Android its earpiece.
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

function close(stream?: MicrophoneStream): void {
  stream?.stop();
  stream?.release();
}

/**
 * An alarm or a phone call ends the sound of an iPhone's microphone, and nothing tells of it. So it is
 * opened anew when nothing comes any more.
 */
export const listenToMicrophone: ListenToMicrophone = async ({ signal, onSound, onLost }) => {
  let silentFor = 0;
  let openFor = 0;
  let losses = 0;
  let failures = 0;
  let isOpening = false;
  const hear: typeof onSound = (samples, sampleRate) => {
    silentFor = 0;
    if (!signal.aborted) onSound(samples, sampleRate);
  };

  let stream: MicrophoneStream | undefined = await openStream(hear);
  // Before it runs it cannot be stopped.
  if (signal.aborted) return close(stream);

  async function openAnew(): Promise<void> {
    isOpening = true;
    close(stream);
    stream = undefined;
    try {
      const next = await openStream(hear);
      if (signal.aborted) return close(next);
      stream = next;
      failures = 0;
    } catch {
      failures += 1;
    } finally {
      isOpening = false;
      openFor = 0;
    }
  }

  function end(): void {
    clearInterval(looks);
    close(stream);
    stream = undefined;
  }

  const looks = setInterval(() => {
    silentFor += LOOK_EVERY;
    openFor += LOOK_EVERY;
    // One that takes longer to open must not be forgotten over the next.
    if (isOpening || silentFor < LOST_AFTER || openFor < OPEN_EVERY) return;
    if (stream) losses = openFor < WORKS_AFTER ? losses + 1 : 1;
    if (losses < MOST_LOSSES && failures < MOST_FAILURES) return void openAnew();
    end();
    onLost();
  }, LOOK_EVERY);
  signal.addEventListener('abort', end);
};
