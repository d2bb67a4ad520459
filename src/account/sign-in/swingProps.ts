import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export interface SwingingViewProps {
  /** How far the view moves to each side of its normal position, in points. */
  x?: number;
  y?: number;
  /** How long the view takes to move from one side to the other, in milliseconds. */
  duration: number;
  /** Whether the movement slows down towards the ends. */
  isEased?: boolean;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}
