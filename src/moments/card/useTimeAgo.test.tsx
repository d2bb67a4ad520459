import { act, renderHook } from '@testing-library/react-native';
import { AppState } from 'react-native';
import { useTimeAgo } from './useTimeAgo';

let wake: (state: string) => void = () => undefined;
jest.spyOn(AppState, 'addEventListener').mockImplementation((_event, listener) => {
  wake = listener as typeof wake;
  return { remove: () => undefined } as never;
});
beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('updates every minute and when the app returns to the foreground', () => {
  const now = Date.UTC(2026, 5, 10);
  jest.setSystemTime(now);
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
