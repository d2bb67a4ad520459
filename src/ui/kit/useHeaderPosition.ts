import { useSafeAreaInsets } from 'react-native-safe-area-context';

const MIN_TOP_PADDING = 30;
const ROW_HEIGHT = 44;
const BOTTOM_PADDING = 8;

/**
 * Returns where the header's row begins and where the header ends, in points from the top of the
 * screen.
 */
export function useHeaderPosition() {
  const top = Math.max(useSafeAreaInsets().top, MIN_TOP_PADDING);
  return { top, bottom: top + ROW_HEIGHT + BOTTOM_PADDING };
}
