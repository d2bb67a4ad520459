import { PixelRatio } from 'react-native';

/** Returns the factor by which the user has enlarged texts in the system's settings. */
export const getTextScale = (): number => PixelRatio.getFontScale();
