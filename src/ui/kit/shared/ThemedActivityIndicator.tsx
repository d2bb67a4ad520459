import { ActivityIndicator, type ActivityIndicatorProps } from 'react-native';
import { rgbToHex } from '../../theme/colorFormats';
import { useTheme } from '../../theme/useTheme';

export function ThemedActivityIndicator({
  color,
  variant = 'primary',
  ...indicator
}: ActivityIndicatorProps & { variant?: 'primary' | 'muted' }) {
  const { colors } = useTheme();
  const themeColor = rgbToHex(variant === 'muted' ? colors.textMuted : colors.primary);
  return <ActivityIndicator color={color ?? themeColor} {...indicator} />;
}
