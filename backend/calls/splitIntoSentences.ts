export interface Sentence {
  text: string;
  /** Synthesises the sentence on the first call and then returns the same result. */
  synthesise(): Promise<Buffer>;
}

/**
 * Splits a text into sentences and begins to synthesise the first sentence, so that this sentence
 * can play before the others are ready.
 */
export function splitIntoSentences(
  text: string,
  synthesise: (text: string) => Promise<Buffer>,
): Sentence[] {
  // Sentence boundaries are the same in all languages, and the role's language may be unknown.
  const segments = new Intl.Segmenter('en', { granularity: 'sentence' }).segment(text);
  const sentences = [...segments].map(({ segment }): Sentence => {
    let sound: Promise<Buffer> | undefined;
    return { text: segment, synthesise: () => (sound ??= synthesise(segment)) };
  });
  void sentences[0]?.synthesise();
  return sentences;
}
