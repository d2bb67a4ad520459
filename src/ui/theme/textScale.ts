import { PixelRatio } from 'react-native';

/** Returns the text scale from the system's settings. The default is 1. */
export const getTextScale = (): number => PixelRatio.getFontScale();
