import { createContext, useContext } from 'react';
import type { GestureResponderEvent } from 'react-native';

/**
 * Duration of the long press that opens a bubble's menu, in milliseconds. Buttons inside bubbles
 * must use the same value.
 */
export const LONG_PRESS_DELAY_MS = 350;

/** Opens the menu of the surrounding bubble. */
export type LongPressHandler = (event: GestureResponderEvent) => void;

export const BubbleLongPressContext = createContext<LongPressHandler | undefined>(undefined);

/**
 * Returns the long-press handler of the surrounding bubble. Buttons inside a bubble catch its
 * touches, so they must call this handler after `LONG_PRESS_DELAY_MS`.
 */
export const useBubbleLongPress = (): LongPressHandler | undefined =>
  useContext(BubbleLongPressContext);
