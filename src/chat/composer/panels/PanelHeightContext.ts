import { createContext } from 'react';
import type { SharedValue } from 'react-native-reanimated';

/**
 * The current height of the panel, for a screen that moves its whole content up by this height. The
 * panel then hangs below the content. Without the context, the panel takes up space itself.
 */
export const PanelHeightContext = createContext<SharedValue<number> | null>(null);
