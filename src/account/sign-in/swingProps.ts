import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export interface SwingingViewProps {
  /** The horizontal distance to each side, in points. */
  x?: number;
  y?: number;
  /** The time from one end to the other, in milliseconds. */
  duration: number;
  /** Whether the movement slows down towards the ends. */
  isEased?: boolean;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}
