import { tryParse } from '@/core/app';
import { MESSAGE_ACTION_TYPES } from '@/model';
import type { ReplyFormat } from './aiFixJson';
import { buildReplyFromParts } from './buildReplyFromParts';
import { extractActionsFromJson } from './extractActionsFromJson';
import { removeCodeFencesAndEscapes } from './removeCodeFencesAndEscapes';
import { parseJsonValues } from './parseJsonValues';
import {
  isActionWithText,
  parseReplyInBrokenJson,
  type ParseReplyResult,
} from './parseReplyInBrokenJson';
import { removeMarkup } from './removeMarkup';
import { isRoleAction, type ParsedAiResponse, type RoleAction } from './replyAction';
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
  const { reply, needsRepair } = parseReplyInAnyFormat(
    removeCodeFencesAndEscapes(response),
    roleName,
  );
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
 * Parses a reply after a model has repaired its JSON. Ignores text around the JSON, which is a remark
 * by that model and not a message from the role.
 */
const parseRepairedReply = (response: string, roleName: string): ParsedAiResponse | undefined =>
  parseReplyInValidJson(response, roleName) ??
  buildReplyFromParts(robustParseToArray(response), roleName);

/**
 * Returns the text of the next part of a story. The prompt requests plain text, but some models
 * still write JSON that contains the text. Returns '' if the JSON contains only actions without
 * text, such as a nudge.
 */
export function extractStoryModeReplyText(response: string): string {
  const text = removeCodeFencesAndEscapes(response);
  const isJson =
    REPAIRABLE_REPLY_FORMAT_ERRORS.actionWithText.pattern.test(text) ||
    typeof tryParse(text) === 'object';
  const messages = isJson ? (parseReplyInAnyFormat(text, '').reply?.messages ?? []) : [];
  const story = messages
    // Roles cannot recall messages in story mode. If the model recalls one anyway, use its text.
    .map((message) => (isRoleAction(message.originalPayload) ? message.originalPayload : message))
    .map(({ content }) => content)
    .filter((content) => typeof content === 'string')
    .join('\n\n');
  if (story) return story;
  // The response is plain text, or JSON in which no text was found. Also show JSON with unknown
  // actions, because it may contain the next part of the story, for which the user has paid.
  return containsOnlyActionsWithoutText(text) ? '' : removeMarkup(text);
}

function containsOnlyActionsWithoutText(json: string): boolean {
  const { messages } = extractActionsFromJson(parseJsonValues(json));
  const hasNoText = (action: RoleAction) =>
    MESSAGE_ACTION_TYPES.has(action.type) && !isActionWithText(action);
  return messages.length > 0 && messages.every(hasNoText);
}

/**
 * Parses a response of the model, which has one of these forms:
 * 1. valid JSON: `[{"type":"text","content":"hi"}]`
 * 2. broken JSON: `[{"type":"text","content":"hi`
 * 3. a text, and JSON with other actions: `hi [{"type":"tap"}]`
 * 4. plain text: `hi`
 */
function parseReplyInAnyFormat(response: string, roleName: string): ParseReplyResult {
  const replyInValidJson = parseReplyInValidJson(response, roleName);
  if (replyInValidJson) return { reply: replyInValidJson, needsRepair: false };
  const replyInBrokenJson = parseReplyInBrokenJson(response, roleName);
  if (replyInBrokenJson) return replyInBrokenJson;
  const plainTextReply = buildReplyFromParts([response], roleName);
  return { reply: plainTextReply, needsRepair: false };
}

/** Returns undefined if the JSON is broken or contains no message. */
const parseReplyInValidJson = (response: string, roleName: string): ParsedAiResponse | undefined =>
  buildReplyFromParts(parseJsonValues(quoteAmountsWithThousandsDots(response)), roleName);

/**
 * Puts quotation marks around amounts such as `"amount": 50.000`, so that they are read as text.
 * Indonesians write fifty thousand in this way, but JSON reads the number as 50. Amounts within
 * the text of a message stay unchanged, because the quotation marks there are escaped.
 */
const quoteAmountsWithThousandsDots = (json: string): string =>
  json.replace(REPAIRABLE_REPLY_FORMAT_ERRORS.dottedNumber.pattern, '$1"$2"');
