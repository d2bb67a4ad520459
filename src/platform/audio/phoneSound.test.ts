import { createAudioPlayer } from './createAudioPlayer.native';
import { createAudioRecorder } from './createAudioRecorder.native';
import { alive, heard } from './testing';

jest.mock('expo-audio', () => jest.requireActual('./testing').fakeExpoAudio);
jest.mock('expo-asset', () => ({
  Asset: {
    fromURI: (uri: string) => ({
      type: 'mp3',
      localUri: `local ${uri}`,
      downloadAsync: () => new Promise((resolve) => setTimeout(resolve, 50)),
    }),
  },
}));

beforeEach(() => {
  jest.useFakeTimers();
  alive.players.clear();
  alive.recorders.clear();
});
afterEach(() => jest.useRealTimers());
const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);

test('a sound falls silent when it is let go, and leaves room for the next hundred', async () => {
  for (let i = 0; i < 100; i++) {
    const player = createAudioPlayer('a');
    player.play();
    await pass(20);
    expect(heard()).toEqual(['a']);
    player.release();
    expect(heard()).toEqual([]);
    // What comes too late does nothing.
    player.play();
    player.pause();
    await player.seekTo(0);
    player.release();
  }
});

test('the end of one sound leaves the next one alone', async () => {
  const [first, second] = [createAudioPlayer('a'), createAudioPlayer('b')];
  await pass(20);
  first.play();
  first.pause();
  second.play();
  await pass(200);
  expect(heard()).toEqual(['b']);
});

test('a sound that is asked for while it is fetched is heard once it is there', async () => {
  const [wanted, left, released] = ['a', 'b', 'c'].map((uri) =>
    createAudioPlayer(uri, { downloadFirst: true }),
  );
  [wanted, left, released].forEach((player) => player?.play());
  left?.pause();
  released?.release();
  await pass(200);
  expect(heard()).toEqual(['local a']);
  expect(wanted?.getState()).toMatchObject({ isLoaded: true, isPlaying: true });
});

test('a failure is known until the sound loads after all', async () => {
  const player = createAudioPlayer('a');
  const [native] = alive.players;
  native?.report({ error: 'gone' });
  native?.report();
  expect(player.getState().hasFailed).toBe(true);
  await pass(20);
  expect(player.getState().hasFailed).toBe(false);
});

test('a recorder that was let go too early records the next time', async () => {
  const recorder = createAudioRecorder();
  const early = recorder.prepare();
  await pass(50);
  await early;
  await expect(recorder.stop()).resolves.toBeUndefined();
  expect(alive.recorders.size).toBe(0);

  const ready = recorder.prepare();
  await pass(50);
  await ready;
  recorder.start();
  await pass(200);
  expect(recorder.getState()).toMatchObject({ isRecording: true, duration: 2000 });
  await expect(recorder.stop()).resolves.toEqual({ uri: expect.any(String), duration: 2000 });

  // The chat is left while the microphone gets ready.
  const late = recorder.prepare();
  recorder.release();
  await pass(50);
  await late;
  await expect(recorder.stop()).resolves.toBeUndefined();
  expect(alive.recorders.size).toBe(0);
});
