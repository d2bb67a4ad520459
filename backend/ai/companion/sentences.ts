/** Separates the sentences of a summary, so that the summary can be split again. */
export const SUMMARY_SENTENCE_SEPARATOR = ' / ';

export const addFullStop = (phrase: string) =>
  /[.!?。！？…]$/.test(phrase) ? phrase : phrase + (/[\u3040-\u9fff]$/.test(phrase) ? '。' : '.');

export const splitSentences = (text: string): string[] =>
  text
    .split(/(?<=[.!?])(?<!\b(?:Mr|Mrs|Ms|Dr|Prof|St)\.)\s+|(?<=[。！？])|\n/i)
    .map((sentence) => sentence.trim())
    .filter(Boolean);

/**
 * Returns the sentences of the persona's first paragraph, which describes the role's life. Leaves
 * out very long sentences, and the later paragraphs, which describe how the role thinks and acts.
 */
export const getFirstParagraphSentences = (persona: string): string[] =>
  splitSentences(persona.split(/\n\s*\n/)[0] ?? '').filter(({ length }) => length < 200);

/** Joins two sentences. Omits the space after Chinese and Japanese sentences. */
export const joinSentences = (before: string, after: string): string =>
  /[\u3000-\u9fff\uff00-\uffef]$/.test(before) ? before + after : `${before} ${after}`;
