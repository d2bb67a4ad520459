import type { ScrollViewProps } from 'react-native';

export interface FormScrollViewProps extends Omit<ScrollViewProps, 'ref'> {
  /**
   * Height of the area below the scroll view, for example of a footer, in points. The keyboard may
   * cover this area, so the scroll view needs less padding.
   */
  freeSpaceBelow?: number;
}
