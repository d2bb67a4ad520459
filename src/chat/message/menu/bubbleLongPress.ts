import { createContext, useContext } from 'react';
import type { GestureResponderEvent } from 'react-native';

/**
 * The duration of a long press that opens a bubble's menu, in milliseconds. Buttons inside bubbles
 * must use the same duration.
 */
export const LONG_PRESS_DELAY_MS = 350;

/** Handles a long press inside a bubble by opening the bubble's menu. */
export type LongPressHandler = (event: GestureResponderEvent) => void;

export const BubbleLongPressContext = createContext<LongPressHandler | undefined>(undefined);

/**
 * Returns a function that opens the menu of the surrounding bubble. Buttons inside a bubble must
 * call this function after a long press, because the bubble does not receive their touches.
 */
export const useBubbleLongPress = (): LongPressHandler | undefined =>
  useContext(BubbleLongPressContext);
