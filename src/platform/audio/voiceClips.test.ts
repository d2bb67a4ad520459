import { AppState } from 'react-native';
import { createAudioPlayer } from './createAudioPlayer';
import { createObservable } from './createObservable';
import { createVoiceClip } from './createVoiceClip';
import { SILENT } from './initialStates';
import { voicePlaybackChannel } from './voicePlaybackChannel';

jest.mock('./createAudioPlayer', () => ({ createAudioPlayer: jest.fn() }));

const settle = () => new Promise((resolve) => setTimeout(resolve));

/** Players like those of the platforms: one that still loads begins when it has loaded. */
function addPlayer(isLoaded: boolean) {
  const { change, ...state } = createObservable({ ...SILENT, isLoaded });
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

const watch = (id: string, uri?: string) => {
  const clip = createVoiceClip(id, uri);
  clip.subscribe(() => undefined);
  return clip;
};

beforeEach(() => jest.mocked(createAudioPlayer).mockClear());

it('loads nothing before the first press, then plays, pauses and begins anew', async () => {
  const clip = watch('a', 'a.mp3');
  expect(createAudioPlayer).not.toHaveBeenCalled();
  const player = addPlayer(true);
  expect(clip.toggle()).toBe(true);
  await settle();
  expect(clip.getState()).toMatchObject({ isPlaying: true, isWaiting: false });
  expect(clip.toggle()).toBe(false);
  expect(clip.getState().isPlaying).toBe(false);
  expect(clip.toggle()).toBe(true);
  await settle();
  expect(player.seekTo).toHaveBeenCalledTimes(2);
  // The screen is left just as it is about to begin.
  clip.pause();
  clip.toggle();
  clip.pause();
  await settle();
  expect(clip.getState().isPlaying).toBe(false);
  expect(createAudioPlayer).toHaveBeenCalledTimes(1);
});

it('lets one be there at a time, also while the next one loads', async () => {
  const [first, second] = [watch('a', 'a.mp3'), watch('b', 'b.mp3')];
  const players = [addPlayer(true), addPlayer(false), addPlayer(true)];
  const countReleased = () => players.filter(({ release }) => release.mock.calls.length).length;
  first.toggle();
  await settle();
  second.toggle();
  expect(countReleased()).toBe(1);
  expect(first.getState().isPlaying).toBe(false);
  expect(second.getState()).toMatchObject({ isPlaying: false, isWaiting: true });
  first.toggle();
  await settle();
  players[1]!.change({ isLoaded: true });
  expect(second.getState()).toMatchObject({ isPlaying: false, isWaiting: false });
  expect(first.getState().isPlaying).toBe(true);
  expect(countReleased()).toBe(2);
  voicePlaybackChannel.stopAll();
  expect(first.getState().isPlaying).toBe(false);
  expect(countReleased()).toBe(3);
});

it('does not begin once the user has gone to another app', async () => {
  const clip = watch('a', 'a.mp3');
  const slow = addPlayer(false);
  clip.toggle();
  await settle();
  const state = jest.spyOn(AppState, 'currentState', 'get').mockReturnValue('background');
  slow.change({ isLoaded: true });
  expect(clip.getState()).toMatchObject({ isPlaying: false, isWaiting: false });
  expect(slow.release).toHaveBeenCalled();
  state.mockRestore();
});

it('waits for a sound that is still to be made, and tries again what did not load', async () => {
  const silent = watch('a');
  voicePlaybackChannel.play('other');
  expect(silent.toggle()).toBe(false);
  expect(silent.getState().isWaiting).toBe(true);
  expect(voicePlaybackChannel.currentInstanceId).toBe('other');

  const broken = addPlayer(false);
  const clip = watch('b', 'b.mp3');
  clip.toggle();
  broken.change({ hasFailed: true });
  expect(clip.getState()).toMatchObject({ isWaiting: false, hasFailed: true });
  const left = addPlayer(false);
  clip.toggle();
  clip.pause();
  left.change({ hasFailed: true });
  expect(clip.getState().hasFailed).toBe(false);
  addPlayer(true);
  clip.toggle();
  await settle();
  expect(clip.getState()).toMatchObject({ isPlaying: true, hasFailed: false });
});
