import { renderHook } from '@testing-library/react-native';
import { useQuickPresses } from './useQuickPresses';

test.each([
  ['six presses in a row', [0, 1, 2, 3, 4, 5], 1],
  ['five presses', [0, 1, 2, 3, 4], 0],
  ['six presses with a long pause', [0, 1, 2, 6, 7, 8], 0],
  ['twelve presses', [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11], 2],
])('counts %s', (_, seconds, heard) => {
  const onTapped = jest.fn();
  const { result } = renderHook(() => useQuickPresses(6, onTapped));
  const clock = jest.spyOn(Date, 'now');
  for (const second of seconds) {
    clock.mockReturnValue(1_000_000 + second * 1000);
    result.current();
  }
  clock.mockRestore();
  expect(onTapped).toHaveBeenCalledTimes(heard);
});
