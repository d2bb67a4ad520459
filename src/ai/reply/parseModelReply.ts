import { tryParse } from '@/core/app';
import { messageActionSchema, promptActionSchema } from '@/model';
import type { ReplyFormat } from './aiFixJson';
import { checkActions } from './checkActions';
import { collectActions } from './collectActions';
import { extractResponseText } from './extractResponseText';
import { REPLY_DEVIATIONS } from './replyDeviations';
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
  repair?: (shape: ReplyFormat) => Promise<string>;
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
  written: string,
  { name = '', isAsyncTurn = false, repair }: ParseReplyOptions = {},
): Promise<ParsedAiResponse | undefined> {
  const { reply, isUncertain } = parseReply(extractResponseText(written), name);
  if (!repair || !isUncertain) return reply;

  let repaired: string;
  try {
    repaired = await repair(isAsyncTurn ? 'async-object' : 'action-array');
  } catch (error) {
    if (!reply) throw error;
    return reply;
  }
  // Accept only JSON here. Plain text would be a comment of the repairing model, not a message of
  // the role.
  const json = extractResponseText(repaired);
  return parseStrictReply(json, name) ?? collectReply(robustParseToArray(json), name) ?? reply;
}

/**
 * Parses the next part of a story. The prompt requests plain text, but some models write JSON, as
 * in other chats.
 */
export function parseStory(written: string): string {
  const text = extractResponseText(written);
  const isJson =
    REPLY_DEVIATIONS.actionWithText.pattern.test(text) || typeof tryParse(text) === 'object';
  const messages = isJson ? (parseReply(text, '').reply?.messages ?? []) : [];
  const story = messages
    .map(({ content }) => content)
    .filter((content) => typeof content === 'string')
    .join('\n\n');
  return story || removeMarkup(text);
}

/** Parses an answer as valid JSON, broken JSON or plain text. */
function parseReply(answer: string, name: string): ParsedReplyResult {
  const strict = parseStrictReply(answer, name);
  if (strict) return { reply: strict, isUncertain: false };

  // An answer without any JSON is plain text.
  const pieces = REPLY_DEVIATIONS.possibleJson.pattern.test(answer) ? splitAtJson(answer) : [];
  const values = pieces.filter((piece) => typeof piece !== 'string');
  if (values.length === 0) return { reply: collectReply([answer], name), isUncertain: false };

  // The answer contains broken JSON. The parser leaves out a string that is cut off. If nothing
  // else is left, parse again with an additional quotation mark, which closes the string.
  const lenient =
    collectReply(values, name) ?? collectReply(robustParseToArray(`${answer}"`), name);
  const isUncertain = !lenient || values.some(mayBeMisread);
  if (lenient?.messages.some(isTextMessage)) return { reply: lenient, isUncertain };
  // If the JSON contains no text, for example only a sticker, the role's text may be outside the
  // JSON.
  const withSurroundingText = collectReply(removeTextAroundJson(pieces), name);
  return { reply: withSurroundingText ?? lenient, isUncertain };
}

/** Parses JSON in the requested format. Returns undefined if the JSON is broken. */
function parseStrictReply(json: string, name: string): ParsedAiResponse | undefined {
  const reply = collectReply(parseJson(json), name);
  const hasTransfer = reply?.messages.some(({ type }) => type === 'transfer');
  if (!hasTransfer) return reply;
  // Indonesians write fifty thousand as 50.000, which JSON reads as 50. Put quotation marks around
  // such amounts, and read them as text.
  return collectReply(
    parseJson(json.replace(REPLY_DEVIATIONS.dottedNumber.pattern, '$1"$2"')),
    name,
  );
}

/**
 * Collects the actions in parsed values. Returns undefined if there is no message that a role can
 * send.
 */
function collectReply(values: unknown[], name: string): ParsedAiResponse | undefined {
  const parsed = collectActions(values);
  const messages = checkActions(parsed.messages, name);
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

const KNOWN_ACTION_FIELDS = new Set(
  [...messageActionSchema.options, ...promptActionSchema.options].flatMap(({ shape }) =>
    Object.keys(shape),
  ),
);

/**
 * Whether the lenient parser has probably mistaken a part of the role's text for a field or a type.
 * Unknown fields alone are harmless, since models add some, such as the role's mood.
 */
function mayBeMisread(value: unknown): boolean {
  if (typeof value !== 'object' || value === null) return false;
  const fieldValues = Object.values(value);
  if (fieldValues.some(mayBeMisread)) return true;
  if (Array.isArray(value)) return false;

  const { type = '' } = value as { type?: unknown };
  if (/\W/.test(String(type))) return true;
  const unknownFields = Object.entries(value).filter(([name]) => !KNOWN_ACTION_FIELDS.has(name));
  if (unknownFields.some(([, fieldValue]) => fieldValue === undefined)) return true;
  return unknownFields.length > 0 && fieldValues.some(hasUnpairedQuote);
}

/**
 * Whether a text contains an odd number of quotation marks. The parser has probably mistaken one of
 * them for the end of the string.
 */
const hasUnpairedQuote = (value: unknown): boolean =>
  typeof value === 'string' && value.split('"').length % 2 === 0;
