import { useSafeAreaInsets } from 'react-native-safe-area-context';

const MIN_PADDING = 10;

export const useComposerBottomPadding = (): number =>
  Math.max(useSafeAreaInsets().bottom, MIN_PADDING);

/**
 * Returns how many points of the padding below the composer are hidden behind the open keyboard.
 * The remaining points stay visible as a gap between the composer and the keyboard.
 */
export const useComposerPaddingBehindKeyboard = (): number =>
  useComposerBottomPadding() - MIN_PADDING;
