import { getKindsWhere, parseMessageContent, type LocalMessage, type StoredAction } from '@/model';
import { parseRoleRecalledMessageAction } from '@/store/sync';

const VISIBLE_KINDS = getKindsWhere('isShownFromRole');

/**
 * Returns the text of an action. AI models sometimes use another field for the text, such as
 * `text_content`.
 */
function findText(action: StoredAction): string | undefined {
  const { content, ...otherFields } = action as { content?: unknown };
  const contentField = Object.entries(otherFields).find(
    ([name, value]) => name.includes('content') && value,
  );
  const text = content || contentField?.[1];
  return typeof text === 'string' ? text : undefined;
}

/**
 * Returns the action to render for a role's message. Returns undefined if the message is invisible.
 */
export function readRoleAction(message: LocalMessage): StoredAction | undefined {
  const recalled = parseRoleRecalledMessageAction(message);
  if (recalled) return recalled;

  const action = parseMessageContent(message.content);
  if (!VISIBLE_KINDS.has(action.type)) return undefined;
  if (action.type !== 'text') return action;
  const content = findText(action);
  // Roles reply with actions in JSON. Plain text is left over from an invalid reply, so hide it.
  return content && content !== message.content ? { ...action, content } : undefined;
}
