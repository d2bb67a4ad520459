import { useRef } from 'react';
import type { GestureResponderEvent } from 'react-native';

const DOUBLE_PRESS_MS = 500;

/**
 * Returns when the finger touched the screen, in milliseconds. Do not use the current time: in a
 * busy app, the event may arrive much later. Browsers store the time in another field than phones.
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
    // Presses by a screen reader may have times of another clock, so the difference can be
    // negative.
    if (Math.abs(time - lastPress.current) < DOUBLE_PRESS_MS) return;
    lastPress.current = time;
    onPress?.(press);
  };
}
