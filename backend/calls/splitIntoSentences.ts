export interface Sentence {
  text: string;
  /** Synthesizes the sentence when it is first needed, and then always returns the same sound. */
  synthesize(): Promise<Buffer>;
}

/**
 * Splits a text into sentences that can be spoken one by one. Starts to synthesize the first
 * sentence immediately, because its audio is needed first.
 */
export function splitIntoSentences(
  text: string,
  synthesize: (text: string) => Promise<Buffer>,
): Sentence[] {
  // Use the English rules for all texts, because the role's language may be unknown. These rules
  // also recognize the punctuation of other languages, such as "。".
  const segments = new Intl.Segmenter('en', { granularity: 'sentence' }).segment(text);
  const sentences = [...segments].map(({ segment }): Sentence => {
    let sound: Promise<Buffer> | undefined;
    return { text: segment, synthesize: () => (sound ??= synthesize(segment)) };
  });
  void sentences[0]?.synthesize();
  return sentences;
}
