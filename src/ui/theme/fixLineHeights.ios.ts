import { PixelRatio, StyleSheet } from 'react-native';

/**
 * Works around a bug that React Native 0.88 fixes: the frame of a text can be slightly too small,
 * and iOS then omits the last line. Line heights just below a whole point always fit.
 */
StyleSheet.setStyleAttributePreprocessor('lineHeight', (height: number | null) => {
  const scale = PixelRatio.getFontScale();
  return height && (Math.floor(height * scale) / scale) * 0.9999;
});
