import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import type { BubbleSide } from './getBubbleSlices';

export interface WindowGradientFrameProps {
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

export interface ThemedFrameProps extends WindowGradientFrameProps {
  sender: BubbleSide;
}

/** Colours of the gradient, from the upper left to the lower right corner of the window. */
export const DEEP_SEA_COLORS = ['#A855F7', '#0A4AC9'] as const;
