import { createContext } from 'react';
import type { SharedValue } from 'react-native-reanimated';

/**
 * The current height of the composer's panel, for screens that move up their whole content to make
 * space for the panel. If null, the composer itself makes the space.
 */
export const PanelHeightContext = createContext<SharedValue<number> | null>(null);
