export interface Sentence {
  text: string;
  /** It is made once, when it is first asked for. */
  getSound(): Promise<Buffer>;
}

/** Cuts a text so that its beginning, which is made at once, can be heard before the rest is. */
export function toSentences(text: string, speak: (text: string) => Promise<Buffer>): Sentence[] {
  // Sentences end alike in all languages, and a role's may be one that nobody knows.
  const segments = new Intl.Segmenter('en', { granularity: 'sentence' }).segment(text);
  const sentences = [...segments].map(({ segment }): Sentence => {
    let sound: Promise<Buffer> | undefined;
    return { text: segment, getSound: () => (sound ??= speak(segment)) };
  });
  void sentences[0]?.getSound();
  return sentences;
}
