import type { ScrollViewProps } from 'react-native';

export interface FieldScrollProps extends Omit<ScrollViewProps, 'ref'> {
  /** What the page leaves free at the bottom of the screen anyway. */
  alreadyFree?: number;
}
