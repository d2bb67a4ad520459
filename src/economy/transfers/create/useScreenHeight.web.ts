import { useWindowDimensions } from 'react-native';
import { useKeyboardPadding } from '@/ui/kit';

/**
 * Returns the height of the screen, including the part that the keyboard covers. Browsers report
 * the height without that part, so add it.
 */
export const useScreenHeight = (): number =>
  useWindowDimensions().height + useKeyboardPadding().paddingBottom;
