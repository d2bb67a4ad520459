/**
 * Matches an "@" at the end of a text with the beginning of a name. Captures the character before
 * it.
 */
const UNFINISHED = /(^|\s)@[^\s@]*$/;

const hasMention = (text: string, name: string) => !!name && text.includes(`@${name}`);
const countSigns = (text: string) => text.split('@').length;

/** Whether to suggest the role's name. A post can mention the role only once. */
export const isMentioning = (text: string, name: string): boolean =>
  !hasMention(text, name) && UNFINISHED.test(text);

export const finishMention = (text: string, name: string): string =>
  text.replace(UNFINISHED, (_, before: string) => `${before}@${name} `);

/** Whether to reject a change of the text. A text that mentions the role cannot get another "@". */
export const isRefused = (before: string, after: string, name: string): boolean =>
  hasMention(before, name) && hasMention(after, name) && countSigns(after) > countSigns(before);
