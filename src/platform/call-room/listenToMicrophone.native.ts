import { AudioModule, type NativeAudioModule } from 'expo-audio';
import { restoreAudioMode } from '../audio/device';
import { SAMPLE_RATE } from './createFrameCutter';
import type { ListenToMicrophone, MicrophoneUse } from './deviceTypes';

/** What comes out of the loudspeaker comes back in through the microphone. */
export const CANCELS_ECHO = false;

/** Milliseconds between two looks at whether sound still comes. */
const LOOK_EVERY = 250;
/** Silence is sound too: milliseconds with none at all after which the microphone is lost. */
const LOST_AFTER = 1000;
/** It is opened no more often than this, as each time also interrupts the role. */
const OPEN_EVERY = 3000;
/** Failures in a row after which nothing is to be hoped for. A short phone call takes fewer. */
const MOST_FAILURES = 20;

// Its type is the browser's where the web app's files are checked.
const native = AudioModule as unknown as NativeAudioModule;
type Stream = InstanceType<NativeAudioModule['AudioStream']>;

async function openStream(onSound: MicrophoneUse['onSound']): Promise<Stream> {
  const stream = new native.AudioStream({
    sampleRate: SAMPLE_RATE,
    channels: 1,
    encoding: 'float32',
  });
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

function close(stream?: Stream): void {
  stream?.stop();
  stream?.release();
}

/**
 * An alarm, a phone call or a headset ends the sound of an iPhone's microphone, and nothing tells
 * of it. So it is opened anew when nothing comes any more.
 */
export const listenToMicrophone: ListenToMicrophone = async ({ signal, onSound, onLost }) => {
  let silentFor = 0;
  let openFor = 0;
  let failures = 0;
  let isOpening = false;
  const hear: typeof onSound = (samples, sampleRate) => {
    silentFor = 0;
    if (!signal.aborted) onSound(samples, sampleRate);
  };

  let stream: Stream | undefined = await openStream(hear);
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
      // To open the microphone changes where the sound goes.
      await restoreAudioMode();
    } catch {
      failures += 1;
      if (failures === MOST_FAILURES && !signal.aborted) onLost();
    } finally {
      isOpening = false;
      openFor = 0;
    }
  }

  const looks = setInterval(() => {
    silentFor += LOOK_EVERY;
    openFor += LOOK_EVERY;
    // One that takes longer to open must not be forgotten over the next.
    if (!isOpening && silentFor >= LOST_AFTER && openFor >= OPEN_EVERY) void openAnew();
  }, LOOK_EVERY);
  signal.addEventListener('abort', () => {
    clearInterval(looks);
    close(stream);
  });
};
