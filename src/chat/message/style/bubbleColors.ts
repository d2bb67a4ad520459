import { rgbToHex, SEMANTIC_COLOR_TOKENS, type ThemeColors } from '@/ui/theme';
import type { CustomBubbleStyle } from './chatStyle';

const WHITE = '#ffffff';

/**
 * Returns the six hex digits of a colour, without the digits for its opacity. Returns undefined if
 * the colour is invalid.
 */
function parseHexDigits(color: string): string | undefined {
  const digits = color.trim().replace('#', '');
  const sixDigits = digits.length === 3 ? digits.replace(/./g, '$&$&') : digits.slice(0, 6);
  return /^[0-9a-f]{6}$/i.test(sixDigits) ? sixDigits : undefined;
}

function channelToLinear(value: number): number {
  const channel = value / 255;
  return channel <= 0.03928 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4;
}

/** Returns the relative luminance of a colour, from 0 (black) to 1 (white). */
function hexLuminance(digits: string): number {
  const readChannel = (start: number) =>
    channelToLinear(parseInt(digits.slice(start, start + 2), 16));
  return 0.2126 * readChannel(0) + 0.7152 * readChannel(2) + 0.0722 * readChannel(4);
}

const isBrightColor = (color: string): boolean => {
  const digits = parseHexDigits(color);
  return digits !== undefined && hexLuminance(digits) >= 0.5;
};

/**
 * Returns a readable text colour for a background: white if the background is dark, otherwise a
 * dark colour.
 */
export function textColorForBackground(background: string, themeText: string): string {
  if (!isBrightColor(background)) return WHITE;
  // In dark mode, the theme's text colour is bright and would be unreadable here, so use the text
  // colour of light mode.
  return isBrightColor(themeText) ? SEMANTIC_COLOR_TOKENS.light.text : themeText;
}

/**
 * Returns the colours for bubbles without a theme. If the user has not chosen a colour, uses the
 * colour of the app.
 */
export function resolveBubbleStyleColors(
  colors: ThemeColors,
  custom: CustomBubbleStyle = {},
): Required<CustomBubbleStyle> {
  const text = rgbToHex(colors.text);
  const selfColor = rgbToHex(colors.bubbleSelf);
  const getTextColor = (background: string | undefined, defaultColor: string) =>
    background ? textColorForBackground(background, text) : defaultColor;
  return {
    selfBackgroundColor: custom.selfBackgroundColor || selfColor,
    selfBorderColor: custom.selfBorderColor || selfColor,
    selfTextColor: custom.selfTextColor || getTextColor(custom.selfBackgroundColor, WHITE),
    otherBackgroundColor: custom.otherBackgroundColor || rgbToHex(colors.bubbleOther),
    otherBorderColor: custom.otherBorderColor || rgbToHex(colors.border),
    otherTextColor: custom.otherTextColor || getTextColor(custom.otherBackgroundColor, text),
  };
}
