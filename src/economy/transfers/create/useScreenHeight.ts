import { useWindowDimensions } from 'react-native';

/** The height of the screen, whether or not the keyboard lies over it. */
export const useScreenHeight = (): number => useWindowDimensions().height;
