import { REPLY_DEVIATIONS } from './replyDeviations';
import { unescapeJson } from './parseJson';
import { decodeHtmlEntities } from './removeMarkup';

const { escapedJson, doubledQuotes, htmlEncodedJson, fullWidthBrackets } = REPLY_DEVIATIONS;

/**
 * Removes unnecessary escapes from JSON. Some models escape their JSON like a string within other
 * JSON.
 */
function unescapeResponse(answer: string): string {
  if (escapedJson.pattern.test(answer)) return unescapeJson(answer);
  if (doubledQuotes.pattern.test(answer)) return answer.replaceAll('""', '"');
  if (htmlEncodedJson.pattern.test(answer)) return decodeHtmlEntities(answer);
  if (!fullWidthBrackets.pattern.test(answer)) return answer;
  return answer.replace(/[［］｛｝＂]/g, (mark) => mark.normalize('NFKC'));
}

/**
 * Returns a model's response without code fences and unnecessary escapes. Returns '' if the
 * response is empty.
 */
export function extractResponseText(reply: string): string {
  const withoutFences = reply.includes('```')
    ? reply.replace(REPLY_DEVIATIONS.codeFence.pattern, '')
    : reply;
  const answer = withoutFences.trim();
  return REPLY_DEVIATIONS.emptyAnswer.pattern.test(answer) ? '' : unescapeResponse(answer);
}
