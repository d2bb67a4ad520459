import { HABITS } from './habits';
import { unescapeJson } from './parseJson';
import { decodeEntities } from './withoutMarkup';

const { escapedJson, doubledQuotes, encodedJson, wideBrackets } = HABITS;

/** Unescapes JSON that a model has written as if it stood inside another text. */
function toPlainJson(answer: string): string {
  if (escapedJson.pattern.test(answer)) return unescapeJson(answer);
  if (doubledQuotes.pattern.test(answer)) return answer.replaceAll('""', '"');
  if (encodedJson.pattern.test(answer)) return decodeEntities(answer);
  if (!wideBrackets.pattern.test(answer)) return answer;
  return answer.replace(/[［］｛｝＂]/g, (mark) => mark.normalize('NFKC'));
}

/**
 * Returns a model's answer without code fences and needless escapes. Returns '' if the answer is
 * empty.
 */
export function getAnswer(reply: string): string {
  const bare = reply.includes('```') ? reply.replace(HABITS.fence.pattern, '') : reply;
  const answer = bare.trim();
  return HABITS.nothing.pattern.test(answer) ? '' : toPlainJson(answer);
}
