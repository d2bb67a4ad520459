import { createContext } from 'react';
import type { SharedValue } from 'react-native-reanimated';

/** Of the panel in a chat that rises by it. The panel then hangs out below the chat. */
export const PanelHeight = createContext<SharedValue<number> | null>(null);
