import { buildReplyFromParts } from './buildReplyFromParts';
import { parseJsonValues } from './parseJsonValues';
import { parseReplyInBrokenJson, type ParseReplyResult } from './parseReplyInBrokenJson';
import type { ParsedAiResponse } from './replyAction';
import { REPAIRABLE_REPLY_FORMAT_ERRORS } from './replyFormatDeviations';

/**
 * Parses a model's response: valid JSON, broken JSON, JSON mixed with text, or plain text. The
 * caller must first call `removeCodeFencesAndEscapes`.
 */
export function parseReplyInAnyFormat(response: string, roleName: string): ParseReplyResult {
  const replyInValidJson = parseReplyInValidJson(response, roleName);
  if (replyInValidJson) return { reply: replyInValidJson, needsRepair: false };
  const replyInBrokenJson = parseReplyInBrokenJson(response, roleName);
  if (replyInBrokenJson) return replyInBrokenJson;
  return { reply: buildReplyFromParts([response], roleName), needsRepair: false };
}

/** Returns undefined if the response is not valid JSON, or contains no message. */
export const parseReplyInValidJson = (
  response: string,
  roleName: string,
): ParsedAiResponse | undefined =>
  buildReplyFromParts(parseJsonValues(quoteAmountsWithThousandsDots(response)), roleName);

/**
 * Puts quotation marks around amounts such as `50.000`. Indonesians write fifty thousand in this
 * way, but JSON would read the number as 50. The texts of messages stay unchanged, because
 * quotation marks in them are escaped.
 */
const quoteAmountsWithThousandsDots = (json: string): string =>
  json.replace(
    REPAIRABLE_REPLY_FORMAT_ERRORS.dottedNumber.pattern,
    (_, fieldName: string, amount: string) => `${fieldName}"${amount}"`,
  );
