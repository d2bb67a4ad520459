import { renderHook } from '@testing-library/react-native';
import type { GestureResponderEvent } from 'react-native';
import { useIgnoreDoublePress } from './useIgnoreDoublePress';

const onPhone = (timestamp: number) => ({ timeStamp: Date.now(), nativeEvent: { timestamp } });
const inBrowser = (timeStamp: number) => ({ timeStamp, nativeEvent: { timeStamp } });
const byScreenReader = () => ({ timeStamp: Date.now(), nativeEvent: {} });

test.each([
  ['two quick presses on a phone', [onPhone(7000), onPhone(7150)], 1],
  ['two quick clicks in a browser', [inBrowser(7000), inBrowser(7150)], 1],
  [
    'two slow presses that a busy phone reports at the same time',
    [onPhone(7000), onPhone(7600)],
    2,
  ],
  ['a press by a screen reader and one by a finger', [byScreenReader(), onPhone(7000)], 2],
])('%s', (_, presses, callCount) => {
  const onPress = jest.fn();
  const { result } = renderHook(() => useIgnoreDoublePress(onPress));
  presses.forEach((press) => result.current(press as unknown as GestureResponderEvent));
  expect(onPress).toHaveBeenCalledTimes(callCount);
});
