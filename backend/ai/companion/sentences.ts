/** Parts what a summary holds, so that it can be read again. */
export const BETWEEN_SENTENCES = ' / ';

export const withFullStop = (phrase: string) =>
  /[.!?。！？…]$/.test(phrase) ? phrase : phrase + (/[\u3040-\u9fff]$/.test(phrase) ? '。' : '.');

export const splitSentences = (text: string): string[] =>
  text
    .split(/(?<=[.!?])\s+|(?<=[。！？])|\n/)
    .map((sentence) => sentence.trim())
    .filter(Boolean);

/** Only the first paragraph tells of the role's life; what follows is how it thinks and acts. */
export const toSentences = (persona: string): string[] =>
  splitSentences(persona.split(/\n\s*\n/)[0] ?? '').filter(({ length }) => length < 200);

/** Chinese and Japanese sentences follow one another without a blank. */
export const joinSentences = (before: string, after: string): string =>
  /[\u3000-\u9fff\uff00-\uffef]$/.test(before) ? before + after : `${before} ${after}`;
