import { HABITS } from './habits';
import { unescapeJson } from './parseJson';
import { decodeEntities } from './withoutMarkup';

const { escapedJson, doubledQuotes, encodedJson, wideBrackets } = HABITS;

/** Some write JSON as if it were words that stand in something else. */
function toPlainJson(answer: string): string {
  if (escapedJson.pattern.test(answer)) return unescapeJson(answer);
  if (doubledQuotes.pattern.test(answer)) return answer.replaceAll('""', '"');
  if (encodedJson.pattern.test(answer)) return decodeEntities(answer);
  if (!wideBrackets.pattern.test(answer)) return answer;
  return answer.replace(/[［］｛｝＂]/g, (mark) => mark.normalize('NFKC'));
}

/** What a model answered, without what stands around it; nothing when that is all. */
export function getAnswer(reply: string): string {
  const bare = reply.includes('```') ? reply.replace(HABITS.fence.pattern, '') : reply;
  const answer = bare.trim();
  return HABITS.nothing.pattern.test(answer) ? '' : toPlainJson(answer);
}
