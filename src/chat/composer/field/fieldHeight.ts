import { getTextScale } from '@/ui/theme/textScale';

/** The height of a line at the standard text size, in points. */
const LINE_HEIGHT = 21;
/**
 * The height of the borders above and below the text, in points. `FIELD_CLASS` must have the same
 * values.
 */
const VERTICAL_BORDER = 11;

/** At large text sizes, the field still shows this many lines. */
const MIN_VISIBLE_LINES = 3;

/**
 * Returns the height of a text field that shows the given number of lines. At larger text sizes, it
 * shows as many whole lines as fit into the same height.
 */
export function getTextFieldHeight(lines: number): number {
  const scale = getTextScale();
  const visibleLines = Math.max(MIN_VISIBLE_LINES, Math.floor(lines / scale));
  return 2 * VERTICAL_BORDER + visibleLines * LINE_HEIGHT * scale;
}

/** Returns how many lines of text a field of the given height contains. */
export const countTextFieldLines = (height: number): number =>
  Math.round((height - 2 * VERTICAL_BORDER) / (LINE_HEIGHT * getTextScale()));
