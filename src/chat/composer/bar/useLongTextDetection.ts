import { useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { countTextFieldLines } from '../field/fieldHeight';

/**
 * Returns whether the text in the composer is long, and the `onLayout` callback that measures its
 * field. Next to a long text, the controls are stacked, which makes the field wider. In the wider
 * field, the same text has fewer lines, so it counts as long until it has only one line. Otherwise
 * the layout could switch back and forth.
 */
export function useLongTextDetection() {
  const [isLong, setIsLong] = useState(false);
  return {
    isLong,
    onFieldLayout({ nativeEvent: { layout } }: LayoutChangeEvent) {
      const lines = countTextFieldLines(layout.height);
      setIsLong((wasLong) => lines > (wasLong ? 1 : 2));
    },
  };
}
