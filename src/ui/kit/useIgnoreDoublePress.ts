import { useRef } from 'react';
import type { GestureResponderEvent } from 'react-native';

const DOUBLE_PRESS_MS = 500;

/**
 * Returns the time of a press in milliseconds. Phones and browsers store this time in different
 * fields. The current time is only a fallback, because a busy app may receive the event late.
 */
const getPressTime = (press?: GestureResponderEvent): number =>
  press?.nativeEvent.timestamp ?? press?.timeStamp ?? performance.now();

/** Returns a press handler that ignores further presses within half a second. */
export function useIgnoreDoublePress(
  onPress?: ((press: GestureResponderEvent) => void) | null,
): (press: GestureResponderEvent) => void {
  const lastPress = useRef(-Infinity);
  return (press) => {
    const time = getPressTime(press);
    // The time of a press by a screen reader can come from another clock. The difference can then
    // be negative, so use its absolute value.
    if (Math.abs(time - lastPress.current) < DOUBLE_PRESS_MS) return;
    lastPress.current = time;
    onPress?.(press);
  };
}
