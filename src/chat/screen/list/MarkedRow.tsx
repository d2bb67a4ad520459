import type { ReactNode } from 'react';
import { View } from 'react-native';
import { AnimatedHighlightBackground } from '../../message/frames/AnimatedHighlightBackground';

interface MarkedRowProps {
  /** Whether the row is highlighted. It flashes when this becomes true. */
  isMarked: boolean;
  children: ReactNode;
}

/** Highlights a message over the full width of the list. */
export const MarkedRow = ({ isMarked, children }: MarkedRowProps) => (
  <View className="-mx-2.5 px-2.5">
    <AnimatedHighlightBackground active={isMarked} backgroundColor="#CBCBCB33" holdDuration={600} />
    {children}
  </View>
);
