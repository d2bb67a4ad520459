import { View, type ViewProps } from 'react-native';
import { rgbToHex, useTheme } from '@/ui/theme';

/** The ground on which bubbles stand in a chat. */
export function ChatGround({ style, ...view }: ViewProps) {
  const { colors } = useTheme();
  return <View {...view} style={[{ backgroundColor: rgbToHex(colors.chatBackground) }, style]} />;
}
