import { createContext, useContext } from 'react';
import type { GestureResponderEvent } from 'react-native';

/** How long a finger rests on a bubble, or on what can be pressed inside it, for the menu. */
export const HOLD_MS = 350;

/** Opens the menu of the bubble around it. */
export type Hold = (event: GestureResponderEvent) => void;

export const HoldContext = createContext<Hold | undefined>(undefined);

/**
 * For what can be pressed inside a bubble: it takes the finger from the bubble, and has to pass a
 * long press on, after `HOLD_MS` as everywhere else.
 */
export const useHold = (): Hold | undefined => useContext(HoldContext);
