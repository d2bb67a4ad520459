import { act, renderHook } from '@testing-library/react-native';
import { atomStore, smsSentTimestampAtom } from '@/core/state';
import { useSecondsUntilResend } from './useSecondsUntilResend';

jest.mock('expo-router', () => ({ useFocusEffect: jest.requireActual('react').useEffect }));

beforeEach(() => jest.useFakeTimers({ now: 1_000_000 }));
afterEach(() => jest.useRealTimers());

test.each([
  ['no code was sent', null, 0],
  ['a code was sent just now', 1_000_000, 60],
  ['a code was sent before a restart', 1_000_000 - 30_100, 29],
  ['the last code is a minute old', 940_000, 0],
  ['the clock was set back', 9_000_000, 0],
])('returns the remaining seconds when %s', (_, sentAt, secondsLeft) => {
  atomStore.set(smsSentTimestampAtom, sentAt);
  const { result } = renderHook(useSecondsUntilResend);
  expect(result.current).toBe(secondsLeft);
});

test('counts down to 0, and starts again for the next code', () => {
  atomStore.set(smsSentTimestampAtom, 1_000_000);
  const { result } = renderHook(useSecondsUntilResend);
  act(() => jest.advanceTimersByTime(2000));
  expect(result.current).toBe(58);
  act(() => jest.advanceTimersByTime(60_000));
  expect(result.current).toBe(0);
  act(() => atomStore.set(smsSentTimestampAtom, Date.now()));
  expect(result.current).toBe(60);
});
