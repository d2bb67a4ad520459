import type { ReactNode } from 'react';
import { View, type StyleProp, type ViewStyle } from 'react-native';
import { FIGMA_COLOR_TOKENS } from '../../theme/palette';
import { useTheme } from '../../theme/useTheme';

interface GlassBtnProps {
  /** Its place, its corners and the space inside. */
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** The ground of a small button that floats on a picture. */
export function GlassBtn({ style, children }: GlassBtnProps) {
  const { colorScheme } = useTheme();
  const backgroundColor = FIGMA_COLOR_TOKENS[colorScheme].surfaceUp;
  return <View style={[style, { position: 'absolute', backgroundColor }]}>{children}</View>;
}
