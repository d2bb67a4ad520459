import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export interface SwingProps {
  /** How far it goes to either side, in points. */
  x?: number;
  y?: number;
  /** Milliseconds from one end to the other. */
  duration: number;
  /** Slows down towards the ends. */
  isSoft?: boolean;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}
