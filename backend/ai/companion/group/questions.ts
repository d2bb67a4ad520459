const requests =
  /tell me|say a little more|describe|you begin|告訴我|說給我|講給我|多說|從頭說|說一件|形容|教えて|聞かせて|話して|말해|cerita/i;

/** The sentence leaves the word to the user. What is to be told tomorrow does not. */
const isQuestion = (sentence: string): boolean =>
  /[?？]$/.test(sentence) ||
  (requests.test(sentence) && !/tomorrow|明天|明日|내일|besok/i.test(sentence));

export const endsInQuestion = (sentences: string[]): boolean => isQuestion(sentences.at(-1) ?? '');

/** The statements among the sentences, unless there are none. */
export function withoutQuestions(sentences: string[]): string[] {
  const statements = sentences.filter((sentence) => !isQuestion(sentence));
  return statements.length > 0 ? statements : sentences;
}
