import { tryParse } from '@/core/app';
import type { ReplyFormat } from './aiFixJson';
import { buildValidReplyFromJson } from './buildValidReplyFromJson';
import { removeCodeFencesAndEscapes } from './removeCodeFencesAndEscapes';
import { parseBrokenReply, type ParseReplyResult } from './parseBrokenReply';
import { parseJsonValues } from './parseJsonValues';
import { removeMarkup } from './removeMarkup';
import type { ParsedAiResponse } from './replyAction';
import { REPAIRABLE_REPLY_FORMAT_ERRORS } from './replyFormatDeviations';
import { robustParseToArray } from './robustParseToArray';

interface ParseReplyOptions {
  /** The role's name. Some models write the name before each line, as in a script. */
  name?: string;
  /**
   * Whether the model writes more than a reply, such as new memories and reactions to moments (posts
   * in the feed).
   */
  isAsyncTurn?: boolean;
  /**
   * Asks a model to rewrite the reply in valid JSON. Called if the parser may have misread the
   * reply.
   */
  repair?: (format: ReplyFormat) => Promise<string>;
}

/**
 * Parses a role's reply from a model's response. If the reply contains broken JSON, may ask a model
 * once to repair it. Resolves to undefined if the response contains no usable action.
 */
export async function parseModelReply(
  response: string,
  { name: roleName = '', isAsyncTurn = false, repair }: ParseReplyOptions = {},
): Promise<ParsedAiResponse | undefined> {
  const { reply, needsRepair } = parseReply(removeCodeFencesAndEscapes(response), roleName);
  if (!repair || !needsRepair) return reply;

  let repaired: string;
  try {
    repaired = await repair(isAsyncTurn ? 'async-object' : 'action-array');
  } catch (error) {
    if (!reply) throw error;
    return reply;
  }
  return parseRepairedReply(removeCodeFencesAndEscapes(repaired), roleName) ?? reply;
}

/**
 * Parses a reply after a model has repaired its JSON. Ignores plain text, which is a remark by that
 * model and not a message from the role.
 */
const parseRepairedReply = (json: string, roleName: string): ParsedAiResponse | undefined =>
  parseValidReply(json, roleName) ?? buildValidReplyFromJson(robustParseToArray(json), roleName);

/**
 * Returns the text of the next part of a story. The prompt requests plain text, but some models
 * still write JSON that contains the text.
 */
export function extractStoryModeReplyText(response: string): string {
  const text = removeCodeFencesAndEscapes(response);
  const isJson =
    REPAIRABLE_REPLY_FORMAT_ERRORS.actionWithText.pattern.test(text) ||
    typeof tryParse(text) === 'object';
  const messages = isJson ? (parseReply(text, '').reply?.messages ?? []) : [];
  const story = messages
    .map(({ content }) => content)
    .filter((content) => typeof content === 'string')
    .join('\n\n');
  return story || removeMarkup(text);
}

/**
 * Parses a response of the model, which has one of these forms:
 * 1. valid JSON: `[{"type":"text","content":"hi"}]`
 * 2. broken JSON: `[{"type":"text","content":"hi`
 * 3. a text, and JSON with other actions: `hi [{"type":"tap"}]`
 * 4. plain text: `hi`
 */
function parseReply(response: string, roleName: string): ParseReplyResult {
  const validReply = parseValidReply(response, roleName);
  if (validReply) return { reply: validReply, needsRepair: false };
  const brokenReply = parseBrokenReply(response, roleName);
  if (brokenReply) return brokenReply;
  return { reply: buildValidReplyFromJson([response], roleName), needsRepair: false };
}

/** Parses JSON in the requested format. Returns undefined if the JSON is broken. */
function parseValidReply(json: string, roleName: string): ParsedAiResponse | undefined {
  const reply = buildValidReplyFromJson(parseJsonValues(json), roleName);
  const hasTransfer = reply?.messages.some(({ type }) => type === 'transfer');
  // Some models write fifty thousand as 50.000, which JSON reads as the number 50. So if the reply
  // contains a transfer, parse the reply again with such amounts in quotation marks.
  return hasTransfer
    ? buildValidReplyFromJson(parseJsonValues(quoteNumbersWithThousandsDots(json)), roleName)
    : reply;
}

/**
 * Puts quotation marks around amounts such as 50.000, so that they are read as text. Indonesians
 * write fifty thousand in this way, but JSON reads the number as 50.
 */
const quoteNumbersWithThousandsDots = (json: string): string =>
  json.replace(REPAIRABLE_REPLY_FORMAT_ERRORS.dottedNumber.pattern, '$1"$2"');
