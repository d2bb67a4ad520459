import { PixelRatio } from 'react-native';

/** How much larger than usual the user wants texts. */
export const getTextScale = (): number => PixelRatio.getFontScale();
