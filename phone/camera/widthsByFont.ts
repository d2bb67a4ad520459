import type { NativeValue } from '../device/NativeValue';
import { createTextMeasurer } from '../device/measureText';

/**
 * Maps each font to the widths of its characters, as fractions of the font size. The keys `regular`
 * and `bold` stand for the system font.
 */
export type CharacterWidthsByFont = Record<string, Record<string, number>>;

const isBold = ({ fontWeight = 400 }: Record<string, NativeValue>): boolean =>
  fontWeight === 'bold' || Number(fontWeight) >= 600;

export const createTextMeasurerFromWidths = (widthsByFont: CharacterWidthsByFont) =>
  createTextMeasurer((word, style) => {
    const { fontFamily, fontSize, letterSpacing = 0 } = style;
    const widths = widthsByFont[fontFamily] ?? widthsByFont[isBold(style) ? 'bold' : 'regular']!;
    return Array.from(word).reduce(
      (sum, character) => sum + (widths[character] ?? 1) * fontSize + letterSpacing,
      0,
    );
  });
