import { tryParse } from '@/core/app';
import type { ReplyFormat } from './aiFixJson';
import { sanitizeActions } from './sanitizeActions';
import { collectActions } from './collectActions';
import { extractResponseText } from './extractResponseText';
import { REPLY_DEVIATIONS } from './replyDeviations';
import { mayBeMisparsed } from './mayBeMisparsed';
import { parseJson } from './parseJson';
import type { ParsedAiResponse, ReplyAction } from './replyAction';
import { robustParseToArray, splitAtJson } from './robustParseToArray';
import { removeMarkup } from './removeMarkup';

interface ParseReplyOptions {
  /** The role's name. Some models write the name before each line, as in a script. */
  name?: string;
  /**
   * Whether the prompt also asked for thoughts, such as new memories, and for reactions to moments
   * (posts in the feed).
   */
  isAsyncTurn?: boolean;
  /**
   * Asks a model to rewrite the reply in valid JSON. Called if the parser may have misread the
   * reply.
   */
  repair?: (format: ReplyFormat) => Promise<string>;
}

interface ParsedReplyResult {
  /** Undefined if the reply contains no usable action. */
  reply?: ParsedAiResponse;
  /** Whether the JSON was broken in a way that may have changed its meaning. */
  isUncertain: boolean;
}

/**
 * Parses a model's response as the reply of a role: valid JSON, broken JSON or plain text. If the
 * result is uncertain, asks a model once to repair the response. Resolves to undefined if the
 * response contains no usable action. Rejects only if the repair fails and the first attempt had no
 * result.
 */
export async function parseModelReply(
  response: string,
  { name = '', isAsyncTurn = false, repair }: ParseReplyOptions = {},
): Promise<ParsedAiResponse | undefined> {
  const { reply, isUncertain } = parseReply(extractResponseText(response), name);
  if (!repair || !isUncertain) return reply;

  let repaired: string;
  try {
    repaired = await repair(isAsyncTurn ? 'async-object' : 'action-array');
  } catch (error) {
    if (!reply) throw error;
    return reply;
  }
  return parseRepairedReply(extractResponseText(repaired), name) ?? reply;
}

/**
 * Parses JSON that a model has repaired. Does not accept plain text, which would be a comment of the
 * repairing model, not a message of the role.
 */
const parseRepairedReply = (json: string, name: string): ParsedAiResponse | undefined =>
  parseStrictReply(json, name) ?? buildReplyFromValues(robustParseToArray(json), name);

/**
 * Parses the next part of a story. The prompt requests plain text, but some models write JSON, as
 * in other chats.
 */
export function parseStory(response: string): string {
  const text = extractResponseText(response);
  const isJson =
    REPLY_DEVIATIONS.actionWithText.pattern.test(text) || typeof tryParse(text) === 'object';
  const messages = isJson ? (parseReply(text, '').reply?.messages ?? []) : [];
  const story = messages
    .map(({ content }) => content)
    .filter((content) => typeof content === 'string')
    .join('\n\n');
  return story || removeMarkup(text);
}

/**
 * Parses a response of the model in one of these forms:
 * 1. valid JSON: `[{"type":"text","content":"hi"}]`
 * 2. plain text: `hi`
 * 3. broken JSON: `[{"type":"text","content":"hi`
 * 4. text beside JSON that contains no text: `hi [{"type":"tap"}]`
 */
function parseReply(response: string, name: string): ParsedReplyResult {
  const strict = parseStrictReply(response, name);
  if (strict) return { reply: strict, isUncertain: false };

  const pieces = REPLY_DEVIATIONS.possibleJson.pattern.test(response) ? splitAtJson(response) : [];
  const hasJson = pieces.some((piece) => typeof piece !== 'string');
  return hasJson
    ? parseLenientReply(response, pieces, name)
    : { reply: buildReplyFromValues([response], name), isUncertain: false };
}

/**
 * Parses a response that contains broken JSON, or text around the JSON. `pieces` are the parsed
 * JSON values and the texts between them.
 */
function parseLenientReply(response: string, pieces: unknown[], name: string): ParsedReplyResult {
  const values = pieces.filter((piece) => typeof piece !== 'string');
  const reply = buildReplyFromValues(values, name) ?? parseCutOffReply(response, name);
  const isUncertain = !reply || values.some(mayBeMisparsed);
  if (reply?.messages.some(isTextMessage)) return { reply, isUncertain };
  // If the JSON contains no text, for example only a sticker, also search for the role's text
  // outside of the JSON.
  const withSurroundingText = buildReplyFromValues(removeTextAroundJson(pieces), name);
  return { reply: withSurroundingText ?? reply, isUncertain };
}

/**
 * Parses a response that was cut off in the middle of a string. The parser ignores a string without
 * a closing quotation mark, so add the missing mark first.
 */
const parseCutOffReply = (response: string, name: string): ParsedAiResponse | undefined =>
  buildReplyFromValues(robustParseToArray(`${response}"`), name);

/** Parses JSON in the requested format. Returns undefined if the JSON is broken. */
function parseStrictReply(json: string, name: string): ParsedAiResponse | undefined {
  const reply = buildReplyFromValues(parseJson(json), name);
  const hasTransfer = reply?.messages.some(({ type }) => type === 'transfer');
  // JSON reads the amount 50.000 as 50. Only transfers contain amounts, so parse only transfers
  // again, with the amounts as text.
  return hasTransfer ? buildReplyFromValues(parseJson(quoteDottedAmounts(json)), name) : reply;
}

/**
 * Puts quotation marks around amounts such as 50.000, so that they are read as text. Indonesians
 * write fifty thousand in this way, but JSON reads the number as 50.
 */
const quoteDottedAmounts = (json: string): string =>
  json.replace(REPLY_DEVIATIONS.dottedNumber.pattern, '$1"$2"');

/**
 * Collects the actions in parsed values. Returns undefined if there is no message that a role can
 * send.
 */
function buildReplyFromValues(values: unknown[], name: string): ParsedAiResponse | undefined {
  const parsed = collectActions(values);
  const messages = sanitizeActions(parsed.messages, name);
  return messages.length > 0 ? { ...parsed, messages } : undefined;
}

const isTextMessage = ({ type }: ReplyAction): boolean =>
  ['text', 'voice_message', 'recalled_message'].includes(type);

/** Removes text around JSON that is not part of the role's message, such as "Here is my reply:". */
const removeTextAroundJson = (pieces: unknown[]): unknown[] =>
  pieces
    .map((piece) =>
      typeof piece === 'string'
        ? piece.replace(REPLY_DEVIATIONS.textAroundJson.pattern, '').trim()
        : piece,
    )
    .filter((piece) => piece !== '');
