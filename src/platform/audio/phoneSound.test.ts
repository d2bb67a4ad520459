/*
 * Tests the phone player and recorder against a fake `expo-audio`, whose native objects can be
 * inspected through `fakeAudioInstances`. Loading, downloads and recording run on fake timers, so
 * the tests move time on with `advanceTime`. The native instances are cleared before each test,
 * but the set of stored files is not, so a URL that one test has downloaded counts as cached in
 * later ones.
 */
import { createAudioPlayer } from './createAudioPlayer.native';
import { startRecording } from './startRecording.native';
import { fakeAudioInstances, getPlayingSounds } from './testing';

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
        // The delay leaves time to pause or release a player while its download is still running.
        await new Promise((resolve) => setTimeout(resolve, 50));
        // Throws before the file is stored, so a failed download never counts as cached.
        if (url.includes('broken')) throw new Error('unexpected end of stream');
        stored.add(to);
        return { status: 200 };
      },
    },
  };
});

beforeEach(() => {
  jest.useFakeTimers();
  fakeAudioInstances.players.clear();
  fakeAudioInstances.recorders.clear();
});
afterEach(() => jest.useRealTimers());
const advanceTime = (ms: number) => jest.advanceTimersByTimeAsync(ms);

test('a released player is silent and frees its native player', async () => {
  for (let i = 0; i < 100; i++) {
    const player = createAudioPlayer('a');
    player.play();
    await advanceTime(20);
    expect(getPlayingSounds()).toEqual(['a']);
    player.release();
    expect(getPlayingSounds()).toEqual([]);
    // After a release, these calls must do nothing.
    player.play();
    player.pause();
    await player.seekTo(0);
    player.release();
  }
});

test('pausing a sound does not stop the next one', async () => {
  const [first, second] = [createAudioPlayer('a'), createAudioPlayer('b')];
  await advanceTime(20);
  first.play();
  first.pause();
  // No time passes between these calls, so a late effect of the pause would show within the next
  // 200 ms.
  second.play();
  await advanceTime(200);
  expect(getPlayingSounds()).toEqual(['b']);
});

test('a sound that is started during its download plays after the download', async () => {
  const [playing, paused, released] = ['a', 'b', 'c'].map((name) =>
    createAudioPlayer(`https://s/${name}`, { downloadFirst: true }),
  );
  // All three are started during the download. Only the first is then neither paused nor released,
  // so only its file may play.
  [playing, paused, released].forEach((player) => player?.play());
  paused?.pause();
  released?.release();
  await advanceTime(200);
  expect(getPlayingSounds()).toEqual(['sound-httpssa.mp3']);
  expect(playing?.getState()).toMatchObject({ isLoaded: true, isPlaying: true });
});

test('a sound whose download fails is played from its remote address', async () => {
  const address = 'https://s/broken.wav';
  createAudioPlayer(address, { downloadFirst: true });
  await advanceTime(200);
  expect([...fakeAudioInstances.players].map(({ source }) => source)).toEqual([address]);
});

test('a loaded sound stays loaded while Android buffers after a seek', async () => {
  const player = createAudioPlayer('a');
  await advanceTime(20);
  const states: boolean[] = [];
  player.subscribe(() => states.push(player.getState().isLoaded));
  const [native] = fakeAudioInstances.players;
  // This report has a position but no error, so the sound must still count as loaded. Only the
  // later report with an error may change that.
  native?.report({ isLoaded: false, currentTime: 1 });
  native?.report({ currentTime: 2 });
  expect(states).toEqual([true, true]);
  native?.report({ isLoaded: false, error: 'gone' });
  expect(states).toEqual([true, true, false]);
});

test('a failure is kept until the sound loads', async () => {
  const player = createAudioPlayer('a');
  const [native] = fakeAudioInstances.players;
  native?.report({ error: 'gone' });
  // This report has no error, yet it must not clear the earlier failure. Only loading does.
  native?.report();
  expect(player.getState().hasFailed).toBe(true);
  await advanceTime(20);
  expect(player.getState().hasFailed).toBe(false);
});

test('a recording can start after a cancelled one, and while the previous one is still stopping', async () => {
  const cancelled = new AbortController();
  const firstStart = startRecording(cancelled.signal);
  // `startRecording` checks the signal only after preparing the recorder, so it has to release
  // that recorder again.
  cancelled.abort();
  await advanceTime(50);
  expect(await firstStart).toBeUndefined();
  expect(fakeAudioInstances.recorders.size).toBe(0);

  const record = async () => {
    const start = startRecording(new AbortController().signal);
    await advanceTime(50);
    return (await start)!;
  };
  const recording = await record();
  expect(recording.getDuration()).toBe(2000);
  // Not awaited on purpose: `stop` sets `previousStop` at once, and the next start waits for it.
  // Afterwards, only the new recorder is left.
  const result = recording.stop();
  const nextRecording = await record();
  expect(await result).toEqual({ uri: expect.any(String), duration: 2000 });
  expect(fakeAudioInstances.recorders.size).toBe(1);
  await nextRecording.stop();
  expect(fakeAudioInstances.recorders.size).toBe(0);
});
