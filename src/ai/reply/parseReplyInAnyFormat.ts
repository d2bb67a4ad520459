import { buildReplyFromParts } from './buildReplyFromParts';
import { parseJsonValues } from './parseJsonValues';
import { parseReplyInBrokenJson, type ParseReplyResult } from './parseReplyInBrokenJson';
import type { ParsedAiResponse } from './replyAction';
import { REPAIRABLE_REPLY_FORMAT_ERRORS } from './replyFormatDeviations';

/**
 * Parses a model's response. The caller must first call `removeCodeFencesAndEscapes`. Tries these
 * formats in this order:
 * 1. valid JSON: `[{"type":"text","content":"hi"}]`
 * 2. broken JSON, or text and JSON: `[{"type":"text","content":"hi` or `hi [{"type":"tap"}]`
 * 3. plain text: `hi`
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
 * Puts quotation marks around amounts such as `"amount": 50.000`, so that they are read as text.
 * Indonesians write fifty thousand in this way, but JSON reads the number as 50. Amounts within
 * the text of a message stay unchanged, because the quotation marks there are escaped.
 */
const quoteAmountsWithThousandsDots = (json: string): string =>
  json.replace(
    REPAIRABLE_REPLY_FORMAT_ERRORS.dottedNumber.pattern,
    (_, fieldName: string, amount: string) => `${fieldName}"${amount}"`,
  );
