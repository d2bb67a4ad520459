import { getTextScale } from '@/ui/theme/textScale';

/** The height of a line, and what is free above the first and below the last one. */
const LINE = 21;
const EDGE = 11;

const FEWEST_LINES = 3;

/** The room for so many lines. Of larger ones as many stand there as fit, and each of them whole. */
export function getFieldHeight(lines: number): number {
  const scale = getTextScale();
  return 2 * EDGE + Math.max(FEWEST_LINES, Math.floor(lines / scale)) * LINE * scale;
}

export const countLines = (height: number): number =>
  Math.round((height - 2 * EDGE) / (LINE * getTextScale()));
