import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import type { BubbleSide } from './getBubbleSlices';

export interface WindowGradientProps {
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

export interface ThemedFrameProps extends WindowGradientProps {
  sender: BubbleSide;
}

/** From the window's upper left corner to its lower right one. */
export const DEEP_SEA = ['#A855F7', '#0A4AC9'] as const;
