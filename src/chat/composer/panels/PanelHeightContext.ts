import { createContext } from 'react';
import type { SharedValue } from 'react-native-reanimated';

/**
 * The current height of the composer's panel. Provided by screens that move their whole content up
 * by this height. The composer then reserves no space for the panel.
 */
export const PanelHeightContext = createContext<SharedValue<number> | null>(null);
