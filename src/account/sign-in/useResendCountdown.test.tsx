import { act, renderHook } from '@testing-library/react-native';
import { smsSentTimestampAtom, store } from '@/core/state';
import { useResendCountdown } from './useResendCountdown';

jest.mock('expo-router', () => ({ useFocusEffect: jest.requireActual('react').useEffect }));

beforeEach(() => jest.useFakeTimers({ now: 1_000_000 }));
afterEach(() => jest.useRealTimers());

test.each([
  ['nothing was sent', null, 0],
  ['one was sent just now', 1_000_000, 60],
  ['one was sent before the app was closed', 1_000_000 - 30_100, 29],
  ['the last one is a minute old', 940_000, 0],
  ['the clock was put back', 9_000_000, 0],
])('when %s', (_, sentAt, secondsLeft) => {
  store.set(smsSentTimestampAtom, sentAt);
  const { result } = renderHook(useResendCountdown);
  expect(result.current).toBe(secondsLeft);
});

test('it runs down to 0, and again for the next code', () => {
  store.set(smsSentTimestampAtom, 1_000_000);
  const { result } = renderHook(useResendCountdown);
  act(() => jest.advanceTimersByTime(2000));
  expect(result.current).toBe(58);
  act(() => jest.advanceTimersByTime(60_000));
  expect(result.current).toBe(0);
  act(() => store.set(smsSentTimestampAtom, Date.now()));
  expect(result.current).toBe(60);
});
