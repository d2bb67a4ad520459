/** A part of a text: either plain text, or "@" and a name. */
export type MentionSegment =
  { type: 'text'; text: string } | { type: 'mention'; text: string; name: string };

interface FoundMention {
  /** The index of the mention's "@" in the searched text. */
  start: number;
  text: string;
  name: string;
}

/** Sorts names by length, longest first, so that "@Anna" is not matched as "@Ann". */
const sortNamesByLength = (names: readonly string[]): string[] =>
  names
    .map((name) => name.trim())
    .filter(Boolean)
    .sort((a, b) => b.length - a.length);

const isEndOfName = (character: string | undefined): boolean =>
  character === undefined || /\s/.test(character);

/** Splits a text into mentions and the plain text between them. */
export function parseRoleMentions(text: string, names: readonly string[]): MentionSegment[] {
  const sortedNames = sortNamesByLength(names);
  const segments: MentionSegment[] = [];
  let plainStart = 0;
  const addPlain = (end: number) => {
    if (end > plainStart) segments.push({ type: 'text', text: text.slice(plainStart, end) });
  };

  let nextStart = text.indexOf('@');
  while (nextStart >= 0) {
    const start = nextStart;
    const name = sortedNames.find(
      (candidate) =>
        text.startsWith(candidate, start + 1) && isEndOfName(text[start + 1 + candidate.length]),
    );
    const end = start + 1 + (name?.length ?? 0);
    if (name) {
      addPlain(start);
      segments.push({ type: 'mention', text: text.slice(start, end), name });
      plainStart = end;
    }
    nextStart = text.indexOf('@', end);
  }
  addPlain(text.length);
  return segments.length > 0 ? segments : [{ type: 'text', text }];
}

/** Returns the mentioned names without duplicates, in order of appearance. */
export const extractRoleMentions = (text: string, names: readonly string[]): string[] => [
  ...new Set(
    parseRoleMentions(text, names).flatMap((part) => (part.type === 'mention' ? part.name : [])),
  ),
];

/** Returns the mention at the end of a text. At most one space may follow the name. */
export function findMentionAtEnd(text: string, names: readonly string[]): FoundMention | null {
  for (const name of sortNamesByLength(names)) {
    for (const candidate of [text, text.replace(/\s$/, '')]) {
      if (!candidate.endsWith(`@${name}`)) continue;
      const start = candidate.length - name.length - 1;
      return { start, text: text.slice(start), name };
    }
  }
  return null;
}

/**
 * Deletes a whole mention if the user has deleted its last letter. Returns the new text and cursor
 * position, or null if there is no such mention. Compares the texts, because some keyboards send no
 * key events.
 */
export function deleteWholeMention(
  before: string,
  after: string,
  names: readonly string[],
): { text: string; cursor: number } | null {
  if (after.length !== before.length - 1) return null;
  let deletedAt = 0;
  while (deletedAt < after.length && before[deletedAt] === after[deletedAt]) deletedAt += 1;
  const following = after.slice(deletedAt);
  const isOneDeletion = before.slice(deletedAt + 1) === following;
  if (!isOneDeletion) return null;

  const mention = findMentionAtEnd(before.slice(0, deletedAt + 1), names);
  if (!mention) return null;
  // Check that the name ends here. If the user deletes the second "n" of "@Annabel", the text
  // before the cursor ends with "@Ann", but this is not a mention of "Ann".
  const isNameComplete = isEndOfName(following[0]) || /\s$/.test(mention.text);
  if (!isNameComplete) return null;
  return { text: before.slice(0, mention.start) + following, cursor: mention.start };
}
