import { renderHook } from '@testing-library/react-native';
import type { GestureResponderEvent } from 'react-native';
import { usePressGuard } from './usePressGuard';

const onPhone = (timestamp: number) => ({ timeStamp: Date.now(), nativeEvent: { timestamp } });
const inBrowser = (timeStamp: number) => ({ timeStamp, nativeEvent: { timeStamp } });
const byScreenReader = () => ({ timeStamp: Date.now(), nativeEvent: {} });

test.each([
  ['quick fingers on a phone', [onPhone(7000), onPhone(7150)], 1],
  ['quick clicks in a browser', [inBrowser(7000), inBrowser(7150)], 1],
  ['calm fingers of which a busy phone tells at once', [onPhone(7000), onPhone(7600)], 2],
  ['a screen reader, and then a finger', [byScreenReader(), onPhone(7000)], 2],
])('%s', (_, presses, times) => {
  const act = jest.fn();
  const { result } = renderHook(() => usePressGuard(act));
  presses.forEach((press) => result.current(press as unknown as GestureResponderEvent));
  expect(act).toHaveBeenCalledTimes(times);
});
