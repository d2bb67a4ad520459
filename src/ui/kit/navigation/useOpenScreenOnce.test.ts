import { renderHook } from '@testing-library/react-native';
import { useOpenScreenOnce } from './useOpenScreenOnce';

let mockFocusScreen: () => void;
jest.mock('expo-router', () => ({
  useFocusEffect: (onFocus: () => void) => {
    mockFocusScreen = onFocus;
  },
}));

test('a double press opens one screen, even shortly after the user has come back', () => {
  jest.useFakeTimers();
  const openScreen = jest.fn();
  const { result } = renderHook(useOpenScreenOnce);
  const pressAfter = (delayMs: number) => {
    jest.advanceTimersByTime(delayMs);
    result.current(openScreen);
  };
  pressAfter(0);
  pressAfter(400);
  expect(openScreen).toHaveBeenCalledTimes(1);

  mockFocusScreen();
  pressAfter(100);
  pressAfter(200);
  expect(openScreen).toHaveBeenCalledTimes(2);

  // If the other screen does not appear, the user can press again.
  pressAfter(400);
  expect(openScreen).toHaveBeenCalledTimes(3);
  jest.useRealTimers();
});
