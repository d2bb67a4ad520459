import { createAudioPlayer } from './createAudioPlayer.native';
import { createAudioRecorder } from './createAudioRecorder.native';
import { alive, heard } from './testing';

jest.mock('expo-audio', () => jest.requireActual('./testing').fakeExpoAudio);
jest.mock('expo-crypto', () => ({
  CryptoDigestAlgorithm: {},
  digestStringAsync: async (_: string, text: string) => text.replace(/\W/g, ''),
}));
jest.mock('../files', () => {
  const stored = new Set<string>();
  return {
    files: {
      cacheDirectory: '',
      toLoadableUri: (uri: string) => uri,
      getInfo: async (uri: string) => ({ exists: stored.has(uri) }),
      async download(url: string, to: string) {
        await new Promise((resolve) => setTimeout(resolve, 50));
        if (url.includes('broken')) throw new Error('unexpected end of stream');
        stored.add(to);
        return { status: 200 };
      },
    },
  };
});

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
  const [wanted, left, released] = ['a', 'b', 'c'].map((name) =>
    createAudioPlayer(`https://s/${name}`, { downloadFirst: true }),
  );
  [wanted, left, released].forEach((player) => player?.play());
  left?.pause();
  released?.release();
  await pass(200);
  expect(heard()).toEqual(['sound-httpssa.mp3']);
  expect(wanted?.getState()).toMatchObject({ isLoaded: true, isPlaying: true });
});

test('a sound whose line breaks is no sound on the device', async () => {
  const address = 'https://s/broken.wav';
  createAudioPlayer(address, { downloadFirst: true });
  await pass(200);
  expect([...alive.players].map(({ source }) => source)).toEqual([address]);
});

test('a sound that has loaded stays so while Android goes to another place in it', async () => {
  const player = createAudioPlayer('a');
  await pass(20);
  const states: boolean[] = [];
  player.subscribe(() => states.push(player.getState().isLoaded));
  const [native] = alive.players;
  native?.report({ isLoaded: false, currentTime: 1 });
  native?.report({ currentTime: 2 });
  expect(states).toEqual([true, true]);
  native?.report({ isLoaded: false, error: 'gone' });
  expect(states).toEqual([true, true, false]);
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
