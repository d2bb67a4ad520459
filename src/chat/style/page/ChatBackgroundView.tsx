/*
 * Fills a view with the theme's chat background, which a caller's `style` can override.
 */
import { View, type ViewProps } from 'react-native';
import { rgbToHex, useTheme } from '@/ui/theme';

export function ChatBackgroundView({ style, ...view }: ViewProps) {
  const { colors } = useTheme();
  return <View {...view} style={[{ backgroundColor: rgbToHex(colors.chatBackground) }, style]} />;
}
