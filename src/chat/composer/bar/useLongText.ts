import { useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { countTextFieldLines } from '../field/fieldHeight';

/**
 * Returns whether the text is long, and a callback for its height. Next to a long text, the
 * controls are stacked, which makes the field wider. The same text then has fewer lines, so the
 * text counts as long until it has only one line. Otherwise, the layout could flicker.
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
