import { getTextScale } from '@/ui/theme/textScale';

/** The height of a line at the standard text size, in points. */
const LINE_HEIGHT = 21;
/**
 * Must match `TEXT_FIELD_CLASSES`. The field has a border instead of padding, because text that
 * scrolls out of the field would stay visible in the padding.
 */
const TRANSPARENT_BORDER_HEIGHT = 11;

/** The minimum number of lines that the field shows at large text sizes. */
const MIN_VISIBLE_LINES = 3;

/**
 * Returns the height of a text field that shows the given number of lines at the standard text
 * size. At larger text sizes, the field shows fewer lines instead of growing.
 */
export function getTextFieldHeight(lines: number): number {
  const scale = getTextScale();
  const visibleLines = Math.max(MIN_VISIBLE_LINES, Math.floor(lines / scale));
  return 2 * TRANSPARENT_BORDER_HEIGHT + visibleLines * LINE_HEIGHT * scale;
}

export const countTextFieldLines = (height: number): number =>
  Math.round((height - 2 * TRANSPARENT_BORDER_HEIGHT) / (LINE_HEIGHT * getTextScale()));
