/** An "@" at the end of a text with the beginning of a name, and what stands before it. */
const UNFINISHED = /(^|\s)@[^\s@]*$/;

const hasMention = (text: string, name: string) => !!name && text.includes(`@${name}`);
const countSigns = (text: string) => text.split('@').length;

/** Whether the user seems to look for the role's name. A post names it once. */
export const isMentioning = (text: string, name: string): boolean =>
  !hasMention(text, name) && UNFINISHED.test(text);

export const finishMention = (text: string, name: string): string =>
  text.replace(UNFINISHED, (_, before: string) => `${before}@${name} `);

/** A text that names the role takes no further "@". */
export const isRefused = (before: string, after: string, name: string): boolean =>
  hasMention(before, name) && hasMention(after, name) && countSigns(after) > countSigns(before);
