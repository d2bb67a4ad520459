import { useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { countLines } from '../field/fieldHeight';

/**
 * Whether the text has grown so high that the controls beside it can stand on each other, which
 * leaves it longer lines. In those it is lower, so it has to be short before they return.
 */
export function useLongText() {
  const [isLong, setIsLong] = useState(false);
  return {
    isLong,
    measure({ nativeEvent: { layout } }: LayoutChangeEvent) {
      const lines = countLines(layout.height);
      setIsLong((was) => lines > (was ? 1 : 2));
    },
  };
}
