import { act, renderHook } from '@testing-library/react-native';
import { AppState } from 'react-native';
import { usePictureTries } from './usePictureTries';
import { useTimeAgo } from './useTimeAgo';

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

test('how long ago something was stays true while one looks at it', () => {
  const now = Date.now();
  const { result } = renderHook(() =>
    useTimeAgo(now, (time) => `${Math.round((Date.now() - time) / 60_000)} minutes`),
  );
  expect(result.current).toBe('0 minutes');
  act(() => jest.advanceTimersByTime(60_000));
  expect(result.current).toBe('1 minutes');
  jest.setSystemTime(now + 3 * 60_000);
  act(() => wake('active'));
  expect(result.current).toBe('3 minutes');
});
