/** A piece of a text: plain words, or "@" and the name of somebody. */
export type MentionSegment =
  { type: 'text'; text: string } | { type: 'mention'; text: string; name: string };

interface FoundMention {
  /** Where its "@" stands. */
  start: number;
  text: string;
  name: string;
}

/** Longest first: a name that begins another one must not take its place. */
const prepareNames = (names: readonly string[]): string[] =>
  names
    .map((name) => name.trim())
    .filter(Boolean)
    .sort((a, b) => b.length - a.length);

const isEndOfName = (character: string | undefined): boolean =>
  character === undefined || /\s/.test(character);

/** The whole text in order, cut where somebody is mentioned. */
export function parseRoleMentions(text: string, names: readonly string[]): MentionSegment[] {
  const known = prepareNames(names);
  const segments: MentionSegment[] = [];
  let plainStart = 0;
  const addPlain = (end: number) => {
    if (end > plainStart) segments.push({ type: 'text', text: text.slice(plainStart, end) });
  };

  let at = text.indexOf('@');
  while (at >= 0) {
    const start = at;
    const name = known.find(
      (candidate) =>
        text.startsWith(candidate, start + 1) && isEndOfName(text[start + 1 + candidate.length]),
    );
    const end = start + 1 + (name?.length ?? 0);
    if (name) {
      addPlain(start);
      segments.push({ type: 'mention', text: text.slice(start, end), name });
      plainStart = end;
    }
    at = text.indexOf('@', end);
  }
  addPlain(text.length);
  return segments.length > 0 ? segments : [{ type: 'text', text }];
}

/** Who is mentioned, each once, in the order of the text. */
export const extractRoleMentions = (text: string, names: readonly string[]): string[] => [
  ...new Set(
    parseRoleMentions(text, names).flatMap((part) => (part.type === 'mention' ? part.name : [])),
  ),
];

/** The mention that a text ends with, together with at most one blank after it. */
export function findMentionAtEnd(text: string, names: readonly string[]): FoundMention | null {
  for (const name of prepareNames(names)) {
    for (const end of [text, text.replace(/\s$/, '')]) {
      if (!end.endsWith(`@${name}`)) continue;
      const start = end.length - name.length - 1;
      return { start, text: text.slice(start), name };
    }
  }
  return null;
}

/**
 * Deleting the last character of a mention deletes all of it. Told by the two texts, since not
 * every keyboard reports its keys. Answers the text that is left and where the cursor belongs.
 */
export function deleteWholeMention(
  before: string,
  after: string,
  names: readonly string[],
): { text: string; cursor: number } | null {
  if (after.length !== before.length - 1) return null;
  let deleted = 0;
  while (deleted < after.length && before[deleted] === after[deleted]) deleted += 1;
  const rest = after.slice(deleted);
  if (before.slice(deleted + 1) !== rest) return null;
  const mention = findMentionAtEnd(before.slice(0, deleted + 1), names);
  // Within a longer name there is none, though its beginning may be a name too.
  if (!mention || !(isEndOfName(rest[0]) || /\s$/.test(mention.text))) return null;
  return { text: before.slice(0, mention.start) + rest, cursor: mention.start };
}
