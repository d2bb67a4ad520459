import { createContext, useContext } from 'react';
import type { GestureResponderEvent } from 'react-native';

/**
 * Duration of the long press that opens a bubble's menu, in milliseconds. Buttons inside bubbles
 * must use the same value.
 */
export const HOLD_MS = 350;

/** Opens the menu of the surrounding bubble. */
export type Hold = (event: GestureResponderEvent) => void;

export const HoldContext = createContext<Hold | undefined>(undefined);

/**
 * Returns the long-press handler of the surrounding bubble. Buttons inside a bubble receive touches
 * instead of the bubble, so they must pass on long presses after the same delay.
 */
export const useHold = (): Hold | undefined => useContext(HoldContext);
