import type { ReactNode } from 'react';
import { View } from 'react-native';
import { AnimatedHighlightBackground } from '../../message/frames/AnimatedHighlightBackground';

/** How long the highlight is fully visible, in milliseconds. */
const HOLD_MS = 600;
/** How long a row is highlighted, in milliseconds. Includes the time to fade in and out. */
export const HIGHLIGHT_MS = HOLD_MS + 400;

interface HighlightedRowProps {
  /** Whether the row is highlighted. It flashes once when this becomes true. */
  isHighlighted: boolean;
  children: ReactNode;
}

/** A row that can be highlighted over the full width of the list. */
export const HighlightedRow = ({ isHighlighted, children }: HighlightedRowProps) => (
  <View className="-mx-2.5 px-2.5">
    <AnimatedHighlightBackground
      active={isHighlighted}
      backgroundColor="#CBCBCB33"
      holdDuration={HOLD_MS}
    />
    {children}
  </View>
);
