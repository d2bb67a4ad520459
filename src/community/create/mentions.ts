/**
 * Matches an unfinished mention at the end of a text: an "@", perhaps followed by the beginning of
 * a name. Captures the space before it.
 */
const UNFINISHED_MENTION = /(^|\s)@[^\s@]*$/;

const hasMention = (text: string, name: string) => !!name && text.includes(`@${name}`);
const countPartsBetweenAtSigns = (text: string) => text.split('@').length;

/** Whether to suggest the role's name. A post can mention the role only once. */
export const shouldSuggestMention = (text: string, name: string): boolean =>
  !hasMention(text, name) && UNFINISHED_MENTION.test(text);

export const completeMention = (text: string, name: string): string =>
  text.replace(UNFINISHED_MENTION, (_, before: string) => `${before}@${name} `);

/**
 * Whether the user has added another "@" although the text already mentions the role. Such an edit
 * is rejected, because a post can mention the role only once.
 */
export const isAddingDuplicateMention = (before: string, after: string, name: string): boolean =>
  hasMention(before, name) &&
  hasMention(after, name) &&
  countPartsBetweenAtSigns(after) > countPartsBetweenAtSigns(before);
