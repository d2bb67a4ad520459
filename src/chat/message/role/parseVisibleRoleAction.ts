import {
  getKindsWithProperty,
  parseMessageContent,
  type LocalMessage,
  type StoredAction,
} from '@/model';
import { parseRoleRecalledMessageAction } from '@/store/sync';

const KINDS_SHOWN_FROM_ROLE = getKindsWithProperty('isShownFromRole');

/**
 * Returns the text of an action. AI models sometimes put the text into another field, such as
 * `text_content`.
 */
function findActionText(action: StoredAction): string | undefined {
  const { content, ...otherFields } = action as { content?: unknown };
  const contentField = Object.entries(otherFields).find(
    ([name, value]) => name.includes('content') && value,
  );
  const text = content || contentField?.[1];
  return typeof text === 'string' ? text : undefined;
}

/**
 * Returns the action to render for a message from a role, or undefined if the message is invisible.
 */
export function parseVisibleRoleAction(message: LocalMessage): StoredAction | undefined {
  const recalled = parseRoleRecalledMessageAction(message);
  if (recalled) return recalled;

  const action = parseMessageContent(message.content);
  if (!KINDS_SHOWN_FROM_ROLE.has(action.type)) return undefined;
  if (action.type !== 'text') return action;
  const content = findActionText(action);
  // Roles reply with JSON actions. Hide plain text, because it comes from an invalid reply.
  return content && content !== message.content ? { ...action, content } : undefined;
}
