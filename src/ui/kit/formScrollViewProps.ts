import type { ScrollViewProps } from 'react-native';

export interface FormScrollViewProps extends Omit<ScrollViewProps, 'ref'> {
  /** Space below the page that the keyboard may cover, in points, such as the safe area. */
  freeSpaceBelow?: number;
}
