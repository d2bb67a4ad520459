import { useSafeAreaInsets } from 'react-native-safe-area-context';

const MIN_PADDING = 10;

/** Returns the padding between the composer and the edge of the screen. */
export const useComposerBottomPadding = (): number =>
  Math.max(useSafeAreaInsets().bottom, MIN_PADDING);

/** Returns how much of the composer's bottom padding an open keyboard covers. */
export const usePaddingUnderKeyboard = (): number => useComposerBottomPadding() - MIN_PADDING;
