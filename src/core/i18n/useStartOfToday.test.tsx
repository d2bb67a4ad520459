/*
 * Checks that the day follows the server's clock, and that the minute timer recovers after the
 * device sleeps. The hook gets its updates from the same timer that the second test subscribes to
 * directly.
 */
import { act, renderHook } from '@testing-library/react-native';
import { AppState } from 'react-native';
import { updateServerClockOffset } from '../api/serverTime';
import { subscribeToMinuteChanges } from './subscribeToMinuteChanges';
import { useStartOfToday } from './useStartOfToday';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('the day changes at midnight by the clock of the server', () => {
  jest.setSystemTime(new Date(2026, 5, 10, 23, 59, 30));
  const { result } = renderHook(useStartOfToday);
  expect(new Date(result.current)).toEqual(new Date(2026, 5, 10));
  act(() => jest.advanceTimersByTime(30_000));
  expect(new Date(result.current)).toEqual(new Date(2026, 5, 11));

  // A new clock offset does not notify the hook by itself. The day is read again when the next
  // minute timer fires, so the test advances by 60 seconds.
  const sentAt = Date.now();
  const headers = { 'x-server-time': String(new Date(2026, 5, 14, 12).getTime()) };
  updateServerClockOffset({ headers, config: { sentAt } } as never);
  act(() => jest.advanceTimersByTime(60_000));
  expect(new Date(result.current)).toEqual(new Date(2026, 5, 14));
});

// The first timer still has 50 seconds to run. Returning at 13:00:50 must replace it with one of
// 10 seconds, or the second call would come too late.
test('after the device has slept, the next full minute is not missed', () => {
  const addListener = jest.spyOn(AppState, 'addEventListener');
  const listener = jest.fn();
  jest.setSystemTime(new Date(2026, 5, 10, 12, 0, 10));
  const unsubscribe = subscribeToMinuteChanges(listener);
  // Simulate that the device has slept: the clock has advanced, but no timer has fired.
  jest.setSystemTime(new Date(2026, 5, 10, 13, 0, 50));
  addListener.mock.lastCall![1]('active');
  expect(listener).toHaveBeenCalledTimes(1);
  jest.advanceTimersByTime(10_000);
  expect(listener).toHaveBeenCalledTimes(2);
  unsubscribe();
});
