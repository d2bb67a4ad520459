import { AppState } from 'react-native';
import { createAudioPlayer } from './createAudioPlayer';
import { createObservableState } from './createObservableState';
import { createVoiceClipPlayer } from './createVoiceClipPlayer';
import { INITIAL_PLAYER_STATE } from './initialStates';
import { voicePlaybackChannel } from './voicePlaybackChannel';

jest.mock('./createAudioPlayer', () => ({ createAudioPlayer: jest.fn() }));

const flushPromises = () => new Promise((resolve) => setTimeout(resolve));

/**
 * Creates a fake player, which the next call of `createAudioPlayer` returns. Tests can change the
 * state of the player with `change`.
 */
function addPlayer(isLoaded: boolean) {
  const { change, ...state } = createObservableState({ ...INITIAL_PLAYER_STATE, isLoaded });
  const player = {
    ...state,
    play: jest.fn(() => change({ isPlaying: true })),
    pause: jest.fn(() => change({ isPlaying: false })),
    seekTo: jest.fn(async () => undefined),
    release: jest.fn(),
  };
  jest.mocked(createAudioPlayer).mockReturnValueOnce(player);
  return { ...player, change };
}

const createWatchedClip = (id: string, uri?: string) => {
  const clip = createVoiceClipPlayer(id, uri);
  clip.subscribe(() => undefined);
  return clip;
};

beforeEach(() => jest.mocked(createAudioPlayer).mockClear());

it('loads the sound at the first press, then plays, pauses and restarts', async () => {
  const clip = createWatchedClip('a', 'a.mp3');
  expect(createAudioPlayer).not.toHaveBeenCalled();
  const player = addPlayer(true);
  expect(clip.toggle()).toBe(true);
  await flushPromises();
  expect(clip.getState()).toMatchObject({ isPlaying: true, isLoading: false });
  expect(clip.toggle()).toBe(false);
  expect(clip.getState().isPlaying).toBe(false);
  expect(clip.toggle()).toBe(true);
  await flushPromises();
  expect(player.seekTo).toHaveBeenCalledTimes(2);
  // Restart the clip, and pause it before the sound starts, as when the user leaves the screen.
  clip.pause();
  clip.toggle();
  clip.pause();
  await flushPromises();
  expect(clip.getState().isPlaying).toBe(false);
  expect(createAudioPlayer).toHaveBeenCalledTimes(1);
});

it('releases the player of a clip when another clip starts', async () => {
  const [first, second] = [createWatchedClip('a', 'a.mp3'), createWatchedClip('b', 'b.mp3')];
  const players = [addPlayer(true), addPlayer(false), addPlayer(true)];
  const countReleased = () => players.filter(({ release }) => release.mock.calls.length).length;
  first.toggle();
  await flushPromises();
  second.toggle();
  expect(countReleased()).toBe(1);
  expect(first.getState().isPlaying).toBe(false);
  expect(second.getState()).toMatchObject({ isPlaying: false, isLoading: true });
  first.toggle();
  await flushPromises();
  players[1]!.change({ isLoaded: true });
  expect(second.getState()).toMatchObject({ isPlaying: false, isLoading: false });
  expect(first.getState().isPlaying).toBe(true);
  expect(countReleased()).toBe(2);
  voicePlaybackChannel.stopAll();
  expect(first.getState().isPlaying).toBe(false);
  expect(countReleased()).toBe(3);
});

it('stops when its listener is removed', async () => {
  const clip = createVoiceClipPlayer('a', 'a.mp3');
  const removeListener = clip.subscribe(jest.fn());
  const player = addPlayer(true);
  clip.toggle();
  await flushPromises();
  expect(clip.getState().isPlaying).toBe(true);
  removeListener();
  expect(player.release).toHaveBeenCalledTimes(1);
});

it('does not start after the user has switched to another app', async () => {
  const clip = createWatchedClip('a', 'a.mp3');
  const slow = addPlayer(false);
  clip.toggle();
  await flushPromises();
  const state = jest.spyOn(AppState, 'currentState', 'get').mockReturnValue('background');
  slow.change({ isLoaded: true });
  expect(clip.getState()).toMatchObject({ isPlaying: false, isLoading: false });
  expect(slow.release).toHaveBeenCalled();
  state.mockRestore();
});

it('waits for a sound that is still being generated, and retries after a failure', async () => {
  const clipWithoutSound = createWatchedClip('a');
  voicePlaybackChannel.play('other');
  expect(clipWithoutSound.toggle()).toBe(false);
  expect(clipWithoutSound.getState().isLoading).toBe(true);
  expect(voicePlaybackChannel.currentInstanceId).toBe('other');

  const broken = addPlayer(false);
  const clip = createWatchedClip('b', 'b.mp3');
  clip.toggle();
  broken.change({ hasFailed: true });
  expect(clip.getState()).toMatchObject({ isLoading: false, hasFailed: true });
  const pausedPlayer = addPlayer(false);
  clip.toggle();
  clip.pause();
  pausedPlayer.change({ hasFailed: true });
  expect(clip.getState().hasFailed).toBe(false);
  addPlayer(true);
  clip.toggle();
  await flushPromises();
  expect(clip.getState()).toMatchObject({ isPlaying: true, hasFailed: false });
});
