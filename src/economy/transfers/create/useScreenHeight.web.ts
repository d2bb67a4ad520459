import { useWindowDimensions } from 'react-native';
import { useKeyboardSpace } from '@/ui/kit';

/** The height of the screen. Browsers tell of the part above the keyboard. */
export const useScreenHeight = (): number =>
  useWindowDimensions().height + useKeyboardSpace().paddingBottom;
