import { act, renderHook } from '@testing-library/react-native';
import { createAudioPlayer } from './createAudioPlayer';
import { createObservableState } from './createObservableState';
import { INITIAL_PLAYER_STATE } from './initialStates';
import { useAudioPlayer } from './useAudioPlayer';

jest.mock('./createAudioPlayer', () => ({ createAudioPlayer: jest.fn() }));

let released: string[];
let load: () => void;
let fail: () => void;

beforeEach(() => {
  released = [];
  jest.mocked(createAudioPlayer).mockImplementation((uri) => {
    const { change, ...state } = createObservableState(INITIAL_PLAYER_STATE);
    load = () => change({ isLoaded: true });
    fail = () => change({ hasFailed: true });
    const play = () => change({ isPlaying: true });
    const release = () => void released.push(uri);
    return { ...state, play, pause: jest.fn(), seekTo: jest.fn(), release };
  });
});

test('each address gets a new player, and every player is released', () => {
  const { result, rerender, unmount } = renderHook(
    ({ uri }: { uri?: string }) => useAudioPlayer(uri),
    { initialProps: { uri: 'a' } as { uri?: string } },
  );
  act(() => load());
  act(() => result.current.play());
  expect(result.current).toMatchObject({ isLoaded: true, isPlaying: true });

  rerender({ uri: 'b' });
  expect(result.current).toMatchObject({ isLoaded: false, isPlaying: false });
  rerender({ uri: undefined });
  act(() => result.current.play());
  expect(result.current.isPlaying).toBe(false);
  rerender({ uri: 'c' });
  unmount();
  expect(released).toEqual(['a', 'b', 'c']);
});

test('a sound that could not be loaded can be played later', () => {
  const { result } = renderHook(() => useAudioPlayer('a'));
  act(() => fail());
  expect(result.current.hasFailed).toBe(true);
  act(() => result.current.play());
  expect(result.current).toMatchObject({ hasFailed: false, isPlaying: true });
  expect(released).toEqual(['a']);
});
