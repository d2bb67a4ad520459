import { PixelRatio, StyleSheet } from 'react-native';

/**
 * React Native may give a text's frame a little less than its lines are high, and an iPhone leaves out
 * a line that does not fit: the whole text, where there is but one. Lines of whole points, less a hair,
 * always fit. Version 0.88 measures with room.
 */
StyleSheet.setStyleAttributePreprocessor('lineHeight', (height: number | null) => {
  const scale = PixelRatio.getFontScale();
  return height && (Math.floor(height * scale) / scale) * 0.9999;
});
