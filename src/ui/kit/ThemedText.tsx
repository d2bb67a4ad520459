import { Text, type TextProps, type TextStyle } from 'react-native';
import { cn } from '@/core/app';
import { isWeb } from '@/platform/device';
import { textSize } from '../theme/textSize';

const sized = (fontSize: number, lineHeight: number) => ({
  fontSize: textSize(fontSize),
  lineHeight: textSize(lineHeight),
});

const TYPES = {
  xs: sized(10, 12),
  sm: sized(12, 14),
  md: sized(14, 16),
  lg: sized(18, 24),
  xl: sized(20, 24),
  '2xl': sized(24, 28),
  '3xl': sized(32, 36),
  '4xl': sized(40, 44),
  '5xl': sized(48, 52),
  default: sized(16, 24),
  defaultSemiBold: { ...sized(16, 24), fontWeight: '600' },
  subtitle: { ...sized(20, 24), fontWeight: 'bold' },
  title: { ...sized(24, 28), fontWeight: 'bold' },
  link: sized(16, 24),
  comment: sized(13, 21),
  moment: sized(15, 22),
} satisfies Record<string, TextStyle>;

/** If this font is missing, browsers would use a serif font without the second name. */
const MONO_FONT = isWeb ? 'SpaceMono, monospace' : 'SpaceMono';

export type ThemedTextType = keyof typeof TYPES;

export interface ThemedTextProps extends TextProps {
  type?: ThemedTextType;
  isMono?: boolean;
  /** Replaces the theme's text colour. */
  color?: string;
}

export function ThemedText({
  type = 'default',
  isMono = false,
  color,
  className,
  style,
  ...text
}: ThemedTextProps) {
  const themeColor = type === 'link' ? 'text-info' : 'text-text';
  return (
    <Text
      className={cn(!color && themeColor, className)}
      style={[color ? { color } : null, isMono && { fontFamily: MONO_FONT }, TYPES[type], style]}
      {...text}
    />
  );
}
