import { useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { countTextFieldLines } from '../field/fieldHeight';

/**
 * Whether the text is long enough to stack the controls beside it, which makes the text field
 * wider. In the wider field, the same text has fewer lines, so only a text of one line counts as
 * short again. Otherwise, the layout could flicker.
 */
export function useLongText() {
  const [isLong, setIsLong] = useState(false);
  return {
    isLong,
    onFieldLayout({ nativeEvent: { layout } }: LayoutChangeEvent) {
      const lines = countTextFieldLines(layout.height);
      setIsLong((wasLong) => lines > (wasLong ? 1 : 2));
    },
  };
}
