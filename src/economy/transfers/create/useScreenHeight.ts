import { useWindowDimensions } from 'react-native';

/** Returns the height of the screen, including the part that the keyboard covers. */
export const useScreenHeight = (): number => useWindowDimensions().height;
