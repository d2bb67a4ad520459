import { REPLY_DEVIATIONS } from './replyDeviations';
import { unescapeJson } from './parseJson';
import { decodeEntities } from './removeMarkup';

const { escapedJson, doubledQuotes, htmlEncodedJson, fullWidthBrackets } = REPLY_DEVIATIONS;

/** Unescapes JSON that a model has written as if it stood inside another text. */
function unescapeAnswer(answer: string): string {
  if (escapedJson.pattern.test(answer)) return unescapeJson(answer);
  if (doubledQuotes.pattern.test(answer)) return answer.replaceAll('""', '"');
  if (htmlEncodedJson.pattern.test(answer)) return decodeEntities(answer);
  if (!fullWidthBrackets.pattern.test(answer)) return answer;
  return answer.replace(/[［］｛｝＂]/g, (mark) => mark.normalize('NFKC'));
}

/**
 * Returns a model's answer without code fences and needless escapes. Returns '' if the answer is
 * empty.
 */
export function extractAnswer(reply: string): string {
  const withoutFences = reply.includes('```')
    ? reply.replace(REPLY_DEVIATIONS.codeFence.pattern, '')
    : reply;
  const answer = withoutFences.trim();
  return REPLY_DEVIATIONS.emptyAnswer.pattern.test(answer) ? '' : unescapeAnswer(answer);
}
