const TELL_ME_PATTERN =
  /tell me|say a little more|describe|you begin|告訴我|說給我|講給我|多說|從頭說|說一件|形容|教えて|聞かせて|話して|말해|cerita/i;

/** Whether the sentence asks the user to write something now. "Tell me tomorrow" does not. */
const asksUser = (sentence: string): boolean =>
  /[?？]$/.test(sentence) ||
  (TELL_ME_PATTERN.test(sentence) && !/tomorrow|明天|明日|내일|besok/i.test(sentence));

export const endsWithQuestion = (sentences: string[]): boolean => asksUser(sentences.at(-1) ?? '');

/** Removes the questions, unless all sentences are questions. */
export function removeQuestions(sentences: string[]): string[] {
  const statements = sentences.filter((sentence) => !asksUser(sentence));
  return statements.length > 0 ? statements : sentences;
}
