const MAX_SHOWN_ROLE_THOUGHTS = 5;
/**
 * The max number of characters in a role's thought, which must fit on one line. `cjk` is for
 * Chinese, Japanese and Korean texts.
 */
const MAX_CHARACTERS_PER_ROLE_THOUGHT = { cjk: 9, other: 28 };

const MAX_FONT_SIZE = 22;
const FONT_SIZES = [18, 16, 18, 16, 18];
const THOUGHT_ROTATIONS_DEG = [-3, 2, -1, 3, -2];
const LINE_HEIGHT_BY_FONT_SIZE: Readonly<Record<number, number>> = { 22: 26, 18: 22, 16: 20 };
const OUTLINE_WIDTH_BY_FONT_SIZE: Readonly<Record<number, number>> = { 22: 1.8, 18: 1.2, 16: 1 };

export interface RoleThoughtWithTextStyle {
  text: string;
  fontSize: number;
  lineHeight: number;
  opacity: number;
  /** The rotation of the text, in degrees. */
  rotate: number;
}

const CJK_CHARACTER_PATTERN = /[\u4e00-\u9fff\u3040-\u30ff\uac00-\ud7af]/g;

function isMostlyCjk(text: string): boolean {
  const length = text.replace(/\s/g, '').length;
  return (text.match(CJK_CHARACTER_PATTERN)?.length ?? 0) >= Math.ceil(length / 2);
}

function normalizeThought(thought: string): string {
  const text = thought.trim();
  return isMostlyCjk(text)
    ? text.replace(/\s+/g, '').slice(0, MAX_CHARACTERS_PER_ROLE_THOUGHT.cjk)
    : text.replace(/\s+/g, ' ').slice(0, MAX_CHARACTERS_PER_ROLE_THOUGHT.other);
}

/** Returns the first few thoughts, each shortened to one line. */
export const normalizeThoughts = (thoughts: readonly string[] = []): string[] =>
  thoughts.map(normalizeThought).filter(Boolean).slice(0, MAX_SHOWN_ROLE_THOUGHTS);

export const getThoughtOutlineWidth = (fontSize: number): number =>
  OUTLINE_WIDTH_BY_FONT_SIZE[fontSize] ?? 1;
const getThoughtOpacity = (fontSize: number): number => (fontSize === 16 ? 0.6 : 0.8);

/** Adds a font and a rotation to each thought. The shortest thought gets the largest font. */
export function buildThoughtDisplayItems(thoughts: readonly string[]): RoleThoughtWithTextStyle[] {
  const minLength = Math.min(...thoughts.map(({ length }) => length));
  const shortestIndex = thoughts.findIndex(({ length }) => length === minLength);
  return thoughts.map((text, index) => {
    const fontSize =
      index === shortestIndex ? MAX_FONT_SIZE : FONT_SIZES[index % FONT_SIZES.length]!;
    return {
      text,
      fontSize,
      lineHeight: LINE_HEIGHT_BY_FONT_SIZE[fontSize]!,
      opacity: getThoughtOpacity(fontSize),
      rotate: THOUGHT_ROTATIONS_DEG[index % THOUGHT_ROTATIONS_DEG.length]!,
    };
  });
}

/**
 * Groups the thoughts into rows: two in each row, or one in each row if there are at most two
 * thoughts.
 */
export function chunkThoughtRows<Item>(items: readonly Item[]): Item[][] {
  const size = items.length > 2 ? 2 : 1;
  return items.flatMap((_, index) => (index % size ? [] : [items.slice(index, index + size)]));
}
