import { act, renderHook } from '@testing-library/react-native';
import { updateServerTime } from '../api/serverTime';
import { useStartOfToday } from './useStartOfToday';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('the day changes at midnight by the clock of the server', () => {
  jest.setSystemTime(new Date(2026, 5, 10, 23, 59, 30));
  const { result } = renderHook(useStartOfToday);
  expect(new Date(result.current)).toEqual(new Date(2026, 5, 10));
  act(() => jest.advanceTimersByTime(30_000));
  expect(new Date(result.current)).toEqual(new Date(2026, 5, 11));

  const sentAt = Date.now();
  const headers = { 'x-server-time': String(new Date(2026, 5, 14, 12).getTime()) };
  updateServerTime({ headers, config: { sentAt } } as never);
  act(() => jest.advanceTimersByTime(60_000));
  expect(new Date(result.current)).toEqual(new Date(2026, 5, 14));
});
