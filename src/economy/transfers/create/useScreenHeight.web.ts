import { useWindowDimensions } from 'react-native';
import { useKeyboardSpace } from '@/ui/kit';

/**
 * Returns the height of the screen. Browsers report only the part above the keyboard, so add the
 * rest.
 */
export const useScreenHeight = (): number =>
  useWindowDimensions().height + useKeyboardSpace().paddingBottom;
