import { rgbToHex, SEMANTIC_COLOR_TOKENS, type ThemeColors } from '@/ui/theme';
import type { CustomBubbleStyle } from './chatStyle';

const WHITE = '#ffffff';

/** A colour as six hexadecimal digits. Whatever follows them is opacity, which bubbles have not. */
function readDigits(color: string): string | undefined {
  const digits = color.trim().replace('#', '');
  const six = digits.length === 3 ? digits.replace(/./g, '$&$&') : digits.slice(0, 6);
  return /^[0-9a-f]{6}$/i.test(six) ? six : undefined;
}

function channelToLinear(value: number): number {
  const channel = value / 255;
  return channel <= 0.03928 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4;
}

/** How bright a colour looks, from 0 to 1. */
function hexLuminance(digits: string): number {
  const [red, green, blue] = [0, 2, 4].map((at) =>
    channelToLinear(parseInt(digits.slice(at, at + 2), 16)),
  ) as [number, number, number];
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

const isBright = (color: string): boolean => {
  const digits = readDigits(color);
  return digits !== undefined && hexLuminance(digits) >= 0.5;
};

/** White, or on bright colours the theme's text colour. */
export function textColorForBackground(background: string, themeText: string): string {
  if (!isBright(background)) return WHITE;
  // The dark scheme's own text is bright too, and could not be read there.
  return isBright(themeText) ? SEMANTIC_COLOR_TOKENS.light.text : themeText;
}

/** The six colours of plain bubbles: the user's own, and the theme's where there are none. */
export function resolveBubbleStyleColors(
  colors: ThemeColors,
  custom: CustomBubbleStyle = {},
): Required<CustomBubbleStyle> {
  const text = rgbToHex(colors.text);
  const self = rgbToHex(colors.bubbleSelf);
  const textOn = (background: string | undefined, otherwise: string) =>
    background ? textColorForBackground(background, text) : otherwise;
  return {
    selfBackgroundColor: custom.selfBackgroundColor || self,
    selfBorderColor: custom.selfBorderColor || self,
    selfTextColor: custom.selfTextColor || textOn(custom.selfBackgroundColor, WHITE),
    otherBackgroundColor: custom.otherBackgroundColor || rgbToHex(colors.bubbleOther),
    otherBorderColor: custom.otherBorderColor || rgbToHex(colors.border),
    otherTextColor: custom.otherTextColor || textOn(custom.otherBackgroundColor, text),
  };
}
