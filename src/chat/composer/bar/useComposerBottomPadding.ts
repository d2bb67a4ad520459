import { useSafeAreaInsets } from 'react-native-safe-area-context';

const MIN_PADDING = 10;

/** Returns the padding between the composer and the edge of the screen. */
export const useComposerBottomPadding = (): number =>
  Math.max(useSafeAreaInsets().bottom, MIN_PADDING);

/**
 * Returns how much of the padding below the composer an open keyboard may cover. The rest separates
 * the composer from the keyboard.
 */
export const usePaddingUnderKeyboard = (): number => useComposerBottomPadding() - MIN_PADDING;
