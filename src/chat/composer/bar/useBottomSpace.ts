import { useSafeAreaInsets } from 'react-native-safe-area-context';

const LEAST_SPACE = 10;

/** The room under the composer, down to the edge of the screen. */
export const useBottomSpace = (): number => Math.max(useSafeAreaInsets().bottom, LEAST_SPACE);

/** How much of that room an open keyboard takes. */
export const useSparedSpace = (): number => useBottomSpace() - LEAST_SPACE;
