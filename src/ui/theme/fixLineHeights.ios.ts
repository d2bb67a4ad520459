import { PixelRatio, StyleSheet } from 'react-native';

/**
 * Works around a bug of React Native: the frame of a text can be slightly less tall than the text's
 * lines. iOS then omits the last line, or the whole text if it has only one line. Line heights that
 * are whole points, minus a tiny amount, always fit. React Native 0.88 fixes this.
 */
StyleSheet.setStyleAttributePreprocessor('lineHeight', (height: number | null) => {
  const scale = PixelRatio.getFontScale();
  return height && (Math.floor(height * scale) / scale) * 0.9999;
});
