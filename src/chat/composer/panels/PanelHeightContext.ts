import { createContext } from 'react';
import type { SharedValue } from 'react-native-reanimated';

/**
 * The current height of the composer's panel. A screen provides this context if it moves its whole
 * content up by this height. The composer then does not reserve space for the panel a second time.
 */
export const PanelHeightContext = createContext<SharedValue<number> | null>(null);
