import type { Any } from '../device/Any';
import { createMeasure } from '../device/text';

/**
 * Widths of characters relative to the font size: for the system font by weight, and for the app's
 * own fonts.
 */
export type Letters = Record<string, Record<string, number>>;

const isBold = ({ fontWeight = 400 }: Record<string, Any>): boolean =>
  fontWeight === 'bold' || Number(fontWeight) >= 600;

export const measureWith = (letters: Letters) =>
  createMeasure((word, style) => {
    const { fontFamily, fontSize, letterSpacing = 0 } = style;
    const widths = letters[fontFamily] ?? letters[isBold(style) ? 'bold' : 'regular']!;
    return Array.from(word).reduce(
      (sum, letter) => sum + (widths[letter] ?? 1) * fontSize + letterSpacing,
      0,
    );
  });
