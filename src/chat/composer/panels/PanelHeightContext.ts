import { createContext } from 'react';
import type { SharedValue } from 'react-native-reanimated';

/**
 * The current height of the panel. A screen provides this context if it moves its whole content up
 * by that height, so that the panel itself must not take up space.
 */
export const PanelHeightContext = createContext<SharedValue<number> | null>(null);
