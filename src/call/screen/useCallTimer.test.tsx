import { act, renderHook } from '@testing-library/react-native';
import { useCallTimer } from './useCallTimer';

afterEach(() => jest.useRealTimers());

test('the duration does not jump when the clock is changed during the call', () => {
  jest.useFakeTimers();
  const connectedAt = Date.now();
  const { result } = renderHook(() => useCallTimer(connectedAt));
  const advance = (ms: number) => act(() => jest.advanceTimersByTime(ms));
  advance(2000);
  jest.setSystemTime(Date.now() + 3_600_000);
  advance(1000);
  expect(result.current.timerText).toBe('00:03');
});
