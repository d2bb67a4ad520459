import { buildReplyFromParts } from './buildReplyFromParts';
import { hasTextMistakenForJsonField } from './hasTextMistakenForJsonField';
import type { ParsedAiResponse, RoleAction } from './replyAction';
import { REPAIRABLE_REPLY_FORMAT_ERRORS } from './replyFormatDeviations';
import {
  getJsonValues,
  robustParseToArray,
  splitIntoJsonAndText,
  type JsonOrText,
} from './robustParseToArray';

export interface ParseReplyResult {
  /** Undefined if the response contains no usable action. */
  reply?: ParsedAiResponse;
  /**
   * Whether a model should repair the JSON of the response. True if the parser found no usable
   * action in the JSON, or has probably misread it.
   */
  needsRepair: boolean;
}

/**
 * Parses a response that contains broken JSON, or text around the JSON. Returns undefined if the
 * response contains no JSON at all.
 */
export function parseReplyInBrokenJson(
  response: string,
  roleName: string,
): ParseReplyResult | undefined {
  const mayContainJson = REPAIRABLE_REPLY_FORMAT_ERRORS.possibleJson.pattern.test(response);
  const pieces = mayContainJson ? splitIntoJsonAndText(response) : [];
  const hasJson = pieces.some(({ kind }) => kind === 'json');
  if (!hasJson) return undefined;

  const values = getJsonValues(pieces);
  const replyInJson = buildReplyFromParts(values, roleName) ?? parseCutOffReply(response, roleName);
  const needsRepair = !replyInJson || values.some(hasTextMistakenForJsonField);
  const hasText = replyInJson?.messages.some(isActionWithText) ?? false;
  if (hasText) return { reply: replyInJson, needsRepair };
  // If the JSON contains no text (only a sticker, for example), the role's text may be outside of
  // the JSON. Search there, too.
  const replyWithSurroundingText = buildReplyFromParts(getJsonValuesAndTexts(pieces), roleName);
  return { reply: replyWithSurroundingText ?? replyInJson, needsRepair };
}

/**
 * Parses a response that was cut off in the middle of a string. The parser ignores a string without
 * a closing quotation mark, so add the missing mark first.
 */
const parseCutOffReply = (response: string, roleName: string): ParsedAiResponse | undefined =>
  buildReplyFromParts(robustParseToArray(`${response}"`), roleName);

export const isActionWithText = ({ type }: RoleAction): boolean =>
  ['text', 'voice_message', 'recalled_message'].includes(type);

/**
 * Returns the JSON values and the text around them, in their original order. Leaves out text that
 * is not part of the role's message, such as "Here is my reply:".
 */
const getJsonValuesAndTexts = (pieces: readonly JsonOrText[]): unknown[] =>
  pieces
    .map((piece) =>
      piece.kind === 'json'
        ? piece.value
        : piece.text
            .replace(REPAIRABLE_REPLY_FORMAT_ERRORS.bracketsAfterJson.pattern, '')
            .replace(REPAIRABLE_REPLY_FORMAT_ERRORS.textAroundJson.pattern, '$1')
            .trim(),
    )
    .filter((valueOrText) => valueOrText !== '');
