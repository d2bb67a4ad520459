import { useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { countTextFieldLines } from '../field/fieldHeight';

/**
 * Returns whether the text in the composer is long, and an `onLayout` callback that measures the
 * text field.
 *
 * A text becomes long at three lines, but short again only at one line. The layout makes the field
 * wider for a long text, so the same text may then need fewer lines. With a single limit, the
 * layout could switch back and forth.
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
