const MOST = 5;
/** Max number of characters in one line of the modal. */
const LONGEST = { cjk: 9, other: 28 };

const LOUDEST_SIZE = 22;
const SIZES = [18, 16, 18, 16, 18];
const ANGLES = [-3, 2, -1, 3, -2];
const LINE_HEIGHTS: Readonly<Record<number, number>> = { 22: 26, 18: 22, 16: 20 };
const OUTLINES: Readonly<Record<number, number>> = { 22: 1.8, 18: 1.2, 16: 1 };

export interface ThoughtDisplayItem {
  text: string;
  fontSize: number;
  lineHeight: number;
  opacity: number;
  /** In degrees. */
  rotate: number;
}

const CJK = /[\u4e00-\u9fff\u3040-\u30ff\uac00-\ud7af]/g;

function isMostlyCjk(text: string): boolean {
  const length = text.replace(/\s/g, '').length;
  return (text.match(CJK)?.length ?? 0) >= Math.ceil(length / 2);
}

function normalizeThought(thought: string): string {
  const text = thought.trim();
  return isMostlyCjk(text)
    ? text.replace(/\s+/g, '').slice(0, LONGEST.cjk)
    : text.replace(/\s+/g, ' ').slice(0, LONGEST.other);
}

/** Returns the first thoughts, each shortened to one line. */
export const normalizeThoughts = (thoughts: readonly string[] = []): string[] =>
  thoughts.map(normalizeThought).filter(Boolean).slice(0, MOST);

export const getThoughtOutlineWidth = (fontSize: number): number => OUTLINES[fontSize] ?? 1;
const getThoughtOpacity = (fontSize: number): number => (fontSize === 16 ? 0.6 : 0.8);

/** Returns the thoughts with their fonts and angles. The shortest thought has the largest font. */
export function buildThoughtDisplayItems(thoughts: readonly string[]): ThoughtDisplayItem[] {
  const shortest = Math.min(...thoughts.map(({ length }) => length));
  const loudest = thoughts.findIndex(({ length }) => length === shortest);
  return thoughts.map((text, index) => {
    const fontSize = index === loudest ? LOUDEST_SIZE : SIZES[index % SIZES.length]!;
    return {
      text,
      fontSize,
      lineHeight: LINE_HEIGHTS[fontSize]!,
      opacity: getThoughtOpacity(fontSize),
      rotate: ANGLES[index % ANGLES.length]!,
    };
  });
}

/** Splits the thoughts into rows of two, or of one if there are at most two thoughts. */
export function chunkThoughtRows<Item>(items: readonly Item[]): Item[][] {
  const size = items.length > 2 ? 2 : 1;
  return items.flatMap((_, index) => (index % size ? [] : [items.slice(index, index + size)]));
}
