const MOST = 5;
/** Characters that fit into one line of the dialog. */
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
  /** Degrees. */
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

/** What is shown of a role's thoughts: the first few, each on one line. */
export const normalizeThoughts = (thoughts: readonly string[] = []): string[] =>
  thoughts.map(normalizeThought).filter(Boolean).slice(0, MOST);

export const getThoughtOutlineWidth = (fontSize: number): number => OUTLINES[fontSize] ?? 1;
const getThoughtOpacity = (fontSize: number): number => (fontSize === 16 ? 0.6 : 0.8);

/** The shortest thought is the loudest. */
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

/** One below the other, or in pairs when there are more than two. */
export function chunkThoughtRows<Item>(items: readonly Item[]): Item[][] {
  const size = items.length > 2 ? 2 : 1;
  return items.flatMap((_, index) => (index % size ? [] : [items.slice(index, index + size)]));
}
