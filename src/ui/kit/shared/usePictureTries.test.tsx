import { act, render, renderHook, screen } from '@testing-library/react-native';
import { Image } from 'expo-image';
import { AppState } from 'react-native';
import '@/core/i18n';
import { Picture } from './Picture';
import { usePictureTries } from './usePictureTries';

jest.mock('expo-image', () => ({ Image: jest.fn(() => null) }));

let mockReconnect: () => void = () => undefined;
jest.mock('@/platform/network', () => ({
  subscribeNetwork: (listener: (isConnected: boolean) => void) => {
    mockReconnect = () => listener(true);
    return () => undefined;
  },
}));
let wake: (state: string) => void = () => undefined;
jest.spyOn(AppState, 'addEventListener').mockImplementation((_event, listener) => {
  wake = listener as typeof wake;
  return { remove: () => undefined } as never;
});
beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('a picture is tried again by itself, and after that whenever there is new hope', () => {
  const { result } = renderHook(usePictureTries);
  const look = () => [result.current.tries, result.current.hasFailed];
  act(() => result.current.fail());
  expect(look()).toEqual([1, false]);
  act(() => jest.advanceTimersByTime(4000));
  expect(look()).toEqual([2, false]);
  act(() => result.current.fail());
  act(() => jest.advanceTimersByTime(60_000));
  expect(look()).toEqual([2, true]);
  act(() => mockReconnect());
  expect(look()).toEqual([3, false]);
  act(() => result.current.fail());
  act(() => wake('active'));
  expect(look()).toEqual([4, false]);
});

test('a picture that takes the place of a broken one has tries of its own', () => {
  const { rerender } = render(<Picture source="https://example.com/gone.png" />);
  act(() => screen.UNSAFE_getByType(Image).props.onError());
  act(() => jest.advanceTimersByTime(4000));
  act(() => screen.UNSAFE_getByType(Image).props.onError());
  expect(screen.UNSAFE_queryByType(Image)).toBeNull();
  rerender(<Picture source="https://example.com/there.png" />);
  expect(screen.UNSAFE_getByType(Image).props.source).toBe('https://example.com/there.png');
});
