import type { ReactNode } from 'react';
import { View } from 'react-native';
import { AnimatedHighlightBackground } from '../../message/frames/AnimatedHighlightBackground';

interface MarkedRowProps {
  /** Flashes once from then on. */
  isMarked: boolean;
  children: ReactNode;
}

/** The row that the chat was opened at, as wide as the list. */
export const MarkedRow = ({ isMarked, children }: MarkedRowProps) => (
  <View className="-mx-2.5 px-2.5">
    <AnimatedHighlightBackground active={isMarked} backgroundColor="#CBCBCB33" holdDuration={600} />
    {children}
  </View>
);
