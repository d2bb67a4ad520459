import {
  getMessageKindsWith,
  parseMessageContent,
  type LocalMessage,
  type ParsedMessageContent,
} from '@/model';
import { parseRoleRecalledMessageAction } from '@/store/sync';

const VISIBLE_ROLE_MESSAGE_KINDS = getMessageKindsWith('isShownFromRole');

/**
 * Returns the text of a parsed message. AI models sometimes put the text into a field other than
 * `content`, such as `text_content`.
 */
function findTextInMessageContent(action: ParsedMessageContent): string | undefined {
  const { content, ...otherFields } = action as { content?: unknown };
  const contentField = Object.entries(otherFields).find(
    ([name, value]) => name.includes('content') && value,
  );
  const text = content || contentField?.[1];
  return typeof text === 'string' ? text : undefined;
}

/**
 * Returns the parsed content of a message from a role. Returns undefined if the message must not be
 * shown.
 */
export function parseVisibleRoleMessage(message: LocalMessage): ParsedMessageContent | undefined {
  const recalled = parseRoleRecalledMessageAction(message);
  if (recalled) return recalled;

  const action = parseMessageContent(message.content);
  if (!VISIBLE_ROLE_MESSAGE_KINDS.has(action.type)) return undefined;
  if (action.type !== 'text') return action;
  const content = findTextInMessageContent(action);
  // Messages of roles are stored as JSON. Plain text means that the model's reply was invalid, so
  // hide the message.
  return content && content !== message.content ? { ...action, content } : undefined;
}
