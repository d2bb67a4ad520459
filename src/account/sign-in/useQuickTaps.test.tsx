import { renderHook } from '@testing-library/react-native';
import { useQuickTaps } from './useQuickTaps';

test.each([
  ['six in a row', [0, 1, 2, 3, 4, 5], 1],
  ['five', [0, 1, 2, 3, 4], 0],
  ['six with a long pause', [0, 1, 2, 6, 7, 8], 0],
  ['twelve', [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11], 2],
])('%s', (_, seconds, heard) => {
  const onTapped = jest.fn();
  const { result } = renderHook(() => useQuickTaps(6, onTapped));
  const clock = jest.spyOn(Date, 'now');
  for (const second of seconds) {
    clock.mockReturnValue(1_000_000 + second * 1000);
    result.current();
  }
  clock.mockRestore();
  expect(onTapped).toHaveBeenCalledTimes(heard);
});
