import { Text, type TextProps, type TextStyle } from 'react-native';
import { cn } from '@/core/app';
import { isWeb } from '@/platform/device';
import { scaleFontSizeInBrowsers } from '../theme/scaleFontSizeInBrowsers';

const getTextStyle = (fontSize: number, lineHeight: number) => ({
  fontSize: scaleFontSizeInBrowsers(fontSize),
  lineHeight: scaleFontSizeInBrowsers(lineHeight),
});

const TEXT_STYLES = {
  xs: getTextStyle(10, 12),
  sm: getTextStyle(12, 14),
  md: getTextStyle(14, 16),
  lg: getTextStyle(18, 24),
  xl: getTextStyle(20, 24),
  '2xl': getTextStyle(24, 28),
  '3xl': getTextStyle(32, 36),
  '4xl': getTextStyle(40, 44),
  '5xl': getTextStyle(48, 52),
  default: getTextStyle(16, 24),
  defaultSemiBold: { ...getTextStyle(16, 24), fontWeight: '600' },
  subtitle: { ...getTextStyle(20, 24), fontWeight: 'bold' },
  title: { ...getTextStyle(24, 28), fontWeight: 'bold' },
  link: getTextStyle(16, 24),
  comment: getTextStyle(13, 21),
  moment: getTextStyle(15, 22),
} satisfies Record<string, TextStyle>;

/** The second font is a fallback for browsers, which would otherwise use a serif font. */
const MONO_FONT = isWeb ? 'SpaceMono, monospace' : 'SpaceMono';

export type ThemedTextType = keyof typeof TEXT_STYLES;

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
      style={[
        color ? { color } : null,
        isMono && { fontFamily: MONO_FONT },
        TEXT_STYLES[type],
        style,
      ]}
      {...text}
    />
  );
}
