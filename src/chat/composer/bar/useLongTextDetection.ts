import { useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { countTextFieldLines } from '../field/fieldHeight';

/**
 * A text becomes long at three lines, but short again only at one line. The field is wider for a
 * long text, so with a single limit, the layout could switch back and forth.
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
