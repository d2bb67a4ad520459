import { StyleSheet } from 'react-native';

/**
 * React Native may give a text's frame some millionths of a point less than its lines are high, and an
 * iPhone leaves out a line that does not fit: the whole text, where there is but one. Lines a hair lower
 * fit, and the frame, which ends with a whole pixel, stays as it is. Version 0.88 measures with room.
 */
StyleSheet.setStyleAttributePreprocessor(
  'lineHeight',
  (height: number | null) => height && height * 0.9999,
);
