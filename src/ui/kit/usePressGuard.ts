import { useRef } from 'react';
import type { GestureResponderEvent } from 'react-native';

const PAUSE_MS = 500;

/** When the finger touched, not when a busy app heard of it. In browsers the event says so. */
const timeOf = (press?: GestureResponderEvent): number =>
  press?.nativeEvent.timestamp ?? press?.timeStamp ?? performance.now();

/** Lets one press through and ignores those that follow within half a second. */
export function usePressGuard(
  onPress?: ((press: GestureResponderEvent) => void) | null,
): (press: GestureResponderEvent) => void {
  const lastPress = useRef(-Infinity);
  return (press) => {
    const time = timeOf(press);
    // What presses without a finger, such as a screen reader, may have another clock.
    if (Math.abs(time - lastPress.current) < PAUSE_MS) return;
    lastPress.current = time;
    onPress?.(press);
  };
}
