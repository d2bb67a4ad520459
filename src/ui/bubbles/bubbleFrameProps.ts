import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import type { BubbleSenderType } from './getBubbleSlices';

export interface DeepSeaGradientBoxProps {
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

export interface ThemedFrameProps extends DeepSeaGradientBoxProps {
  sender: BubbleSenderType;
}

/**
 * Colours of a gradient from the upper left to the lower right corner of the window. In the
 * deep-sea theme, each of the user's bubbles shows the part of this gradient at its position.
 */
export const DEEP_SEA_COLORS = ['#A855F7', '#0A4AC9'] as const;
