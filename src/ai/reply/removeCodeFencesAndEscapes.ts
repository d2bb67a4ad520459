import { REPAIRABLE_REPLY_FORMAT_ERRORS } from './replyFormatDeviations';
import { unescapeJson } from './parseJsonValues';
import { decodeHtmlEntities } from './removeMarkup';

const { escapedJson, doubledQuotes, htmlEncodedJson, fullWidthBrackets } =
  REPAIRABLE_REPLY_FORMAT_ERRORS;

/**
 * Removes unnecessary escapes from JSON. Some models escape their JSON like a string within other
 * JSON.
 */
function unescapeResponse(response: string): string {
  if (escapedJson.pattern.test(response)) return unescapeJson(response);
  if (doubledQuotes.pattern.test(response)) return response.replaceAll('""', '"');
  if (htmlEncodedJson.pattern.test(response)) return decodeHtmlEntities(response);
  if (!fullWidthBrackets.pattern.test(response)) return response;
  return response.replace(/[［］｛｝＂]/g, (mark) => mark.normalize('NFKC'));
}

/**
 * Removes code fences and unnecessary escapes from a model's response. Returns '' if the response
 * contains no reply, for example if it is `[]` or an HTML error page.
 */
export function removeCodeFencesAndEscapes(reply: string): string {
  const withoutFences = reply.includes('```')
    ? reply.replace(REPAIRABLE_REPLY_FORMAT_ERRORS.codeFence.pattern, '')
    : reply;
  const response = withoutFences.trim();
  return REPAIRABLE_REPLY_FORMAT_ERRORS.emptyAnswer.pattern.test(response)
    ? ''
    : unescapeResponse(response);
}
