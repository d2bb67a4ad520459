import type { Any } from '../device/Any';
import { createTextMeasure } from '../device/measureText';

/**
 * Widths of characters relative to the font size: for the system font by weight, and for the app's
 * own fonts.
 */
export type CharacterWidths = Record<string, Record<string, number>>;

const isBold = ({ fontWeight = 400 }: Record<string, Any>): boolean =>
  fontWeight === 'bold' || Number(fontWeight) >= 600;

export const createTextMeasureFromWidths = (widthsByFont: CharacterWidths) =>
  createTextMeasure((word, style) => {
    const { fontFamily, fontSize, letterSpacing = 0 } = style;
    const widths = widthsByFont[fontFamily] ?? widthsByFont[isBold(style) ? 'bold' : 'regular']!;
    return Array.from(word).reduce(
      (sum, character) => sum + (widths[character] ?? 1) * fontSize + letterSpacing,
      0,
    );
  });
