import { act, render, renderHook, screen } from '@testing-library/react-native';
import { Image } from 'expo-image';
import { AppState } from 'react-native';
import '@/core/i18n';
import { Picture } from './Picture';
import { useImageRetry } from './useImageRetry';

jest.mock('expo-image', () => ({ Image: jest.fn(() => null) }));

let mockReconnect: () => void = () => undefined;
jest.mock('@/platform/network', () => ({
  subscribeToConnectionChanges: (listener: (isConnected: boolean) => void) => {
    mockReconnect = () => listener(true);
    return () => undefined;
  },
}));
let changeAppState: (state: string) => void = () => undefined;
jest.spyOn(AppState, 'addEventListener').mockImplementation((_event, listener) => {
  changeAppState = listener as typeof changeAppState;
  return { remove: () => undefined } as never;
});
beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('an image is tried again after a few seconds, and then when the network or the app returns', () => {
  const { result } = renderHook(useImageRetry);
  const getState = () => [result.current.tries, result.current.hasFailed];
  act(() => result.current.fail());
  expect(getState()).toEqual([1, false]);
  act(() => jest.advanceTimersByTime(4000));
  expect(getState()).toEqual([2, false]);
  act(() => result.current.fail());
  act(() => jest.advanceTimersByTime(60_000));
  expect(getState()).toEqual([2, true]);
  act(() => mockReconnect());
  expect(getState()).toEqual([3, false]);
  act(() => result.current.fail());
  act(() => changeAppState('active'));
  expect(getState()).toEqual([4, false]);
});

test('an image that replaces a broken one starts with its own tries', () => {
  const { rerender } = render(<Picture source="https://example.com/gone.png" />);
  act(() => screen.UNSAFE_getByType(Image).props.onError());
  act(() => jest.advanceTimersByTime(4000));
  act(() => screen.UNSAFE_getByType(Image).props.onError());
  expect(screen.UNSAFE_queryByType(Image)).toBeNull();
  rerender(<Picture source="https://example.com/there.png" />);
  expect(screen.UNSAFE_getByType(Image).props.source).toBe('https://example.com/there.png');
});
