/** Chinese and Japanese sentences follow one another without a blank. */
export const joinSentences = (before: string, after: string): string =>
  /[\u3000-\u9fff\uff00-\uffef]$/.test(before) ? before + after : `${before} ${after}`;
