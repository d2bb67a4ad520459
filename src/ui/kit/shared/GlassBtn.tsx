import type { ReactNode } from 'react';
import { View, type StyleProp, type ViewStyle } from 'react-native';
import { FIGMA_COLOR_TOKENS } from '../../theme/palette';
import { useTheme } from '../../theme/useTheme';

interface GlassBtnProps {
  /** Sets the position, the corners and the padding. */
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** Background of a small button on an image. */
export function GlassBtn({ style, children }: GlassBtnProps) {
  const { colorScheme } = useTheme();
  const backgroundColor = FIGMA_COLOR_TOKENS[colorScheme].surfaceUp;
  return <View style={[style, { position: 'absolute', backgroundColor }]}>{children}</View>;
}
