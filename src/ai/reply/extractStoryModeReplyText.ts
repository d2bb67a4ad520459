import { tryParse } from '@/core/app';
import { MESSAGE_ACTION_TYPES } from '@/model';
import { extractActionsFromJson } from './extractActionsFromJson';
import { parseJsonValues } from './parseJsonValues';
import { parseReplyInAnyFormat } from './parseReplyInAnyFormat';
import { isActionWithText } from './parseReplyInBrokenJson';
import { removeCodeFencesAndEscapes } from './removeCodeFencesAndEscapes';
import { removeMarkup } from './removeMarkup';
import { isRoleAction, type RoleAction } from './replyAction';
import { REPAIRABLE_REPLY_FORMAT_ERRORS } from './replyFormatDeviations';

/**
 * Returns the next part of a story, or '' if the response contains only actions without text, such
 * as a nudge. Some models write JSON, although the prompt requests plain text.
 */
export function extractStoryModeReplyText(response: string): string {
  const text = removeCodeFencesAndEscapes(response);
  const storyInJson = isReplyInJson(text) ? extractStoryFromJson(text) : '';
  if (storyInJson) return storyInJson;
  // The response is plain text, or JSON in which no text was found. Also show JSON with unknown
  // actions, because it may contain the next part of the story, for which the user has paid.
  return containsOnlyActionsWithoutText(text) ? '' : removeMarkup(text);
}

/** Whether a response is JSON, and not a story that contains something like JSON. */
const isReplyInJson = (text: string): boolean =>
  REPAIRABLE_REPLY_FORMAT_ERRORS.actionWithText.pattern.test(text) ||
  typeof tryParse(text) === 'object';

/** Returns the texts of all messages in the JSON, or '' if there are none. */
function extractStoryFromJson(json: string): string {
  const { reply } = parseReplyInAnyFormat(json, '');
  return (reply?.messages ?? [])
    .map(getTextOfMessage)
    .filter((text) => typeof text === 'string')
    .join('\n\n');
}

/**
 * Returns the text of a message. Story mode does not support recalled messages, so their original
 * text is used.
 */
const getTextOfMessage = ({ content, originalPayload }: RoleAction): unknown =>
  isRoleAction(originalPayload) ? originalPayload.content : content;

function containsOnlyActionsWithoutText(text: string): boolean {
  const { messages } = extractActionsFromJson(parseJsonValues(text));
  const hasNoText = (action: RoleAction) =>
    MESSAGE_ACTION_TYPES.has(action.type) && !isActionWithText(action);
  return messages.length > 0 && messages.every(hasNoText);
}
