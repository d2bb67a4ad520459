import { Text, type TextProps, type TextStyle } from 'react-native';
import { cn } from '@/core/app';
import { isWeb } from '@/platform/device';

const TYPES = {
  xs: { fontSize: 10, lineHeight: 12 },
  sm: { fontSize: 12, lineHeight: 14 },
  md: { fontSize: 14, lineHeight: 16 },
  lg: { fontSize: 18, lineHeight: 24 },
  xl: { fontSize: 20, lineHeight: 24 },
  '2xl': { fontSize: 24, lineHeight: 28 },
  '3xl': { fontSize: 32, lineHeight: 36 },
  '4xl': { fontSize: 40, lineHeight: 44 },
  '5xl': { fontSize: 48, lineHeight: 52 },
  default: { fontSize: 16, lineHeight: 24 },
  defaultSemiBold: { fontSize: 16, lineHeight: 24, fontWeight: '600' },
  subtitle: { fontSize: 20, lineHeight: 24, fontWeight: 'bold' },
  title: { fontSize: 24, lineHeight: 28, fontWeight: 'bold' },
  link: { fontSize: 16, lineHeight: 24 },
  comment: { fontSize: 13, lineHeight: 21 },
  moment: { fontSize: 15, lineHeight: 22 },
} satisfies Record<string, TextStyle>;

/** Browsers would go on with a serif font where this one is missing. */
const MONO_FONT = isWeb ? 'SpaceMono, monospace' : 'SpaceMono';

export type ThemedTextType = keyof typeof TYPES;

export interface ThemedTextProps extends TextProps {
  type?: ThemedTextType;
  isMono?: boolean;
  /** Takes the place of the theme's text colour. */
  color?: string;
}

/** The app's standard text. */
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
