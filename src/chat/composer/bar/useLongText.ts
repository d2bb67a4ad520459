import { useState } from 'react';
import { useWindowDimensions, type LayoutChangeEvent } from 'react-native';
import { FIELD_EDGE, FIELD_LINE } from '../field/composerFieldProps';

/**
 * Whether the text has grown so high that the controls beside it can stand on each other, which
 * leaves it longer lines. In those it is lower, so it has to be short before they return.
 */
export function useLongText() {
  const { fontScale } = useWindowDimensions();
  const [isLong, setIsLong] = useState(false);
  return {
    isLong,
    measure({ nativeEvent: { layout } }: LayoutChangeEvent) {
      const lines = Math.round((layout.height - 2 * FIELD_EDGE) / (FIELD_LINE * fontScale));
      setIsLong((was) => lines > (was ? 1 : 2));
    },
  };
}
