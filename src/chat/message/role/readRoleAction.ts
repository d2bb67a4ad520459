import { getKindsWhere, parseMessageContent, type LocalMessage, type StoredAction } from '@/model';
import { parseRoleRecalledMessageAction } from '@/store/sync';

const VISIBLE_KINDS = getKindsWhere('isShownFromRole');

/** AI models sometimes use another field name for the text, such as `text_content`. */
function findText(action: StoredAction): string | undefined {
  const { content, ...others } = action as { content?: unknown };
  const contentField = Object.entries(otherFields).find(
    ([name, value]) => name.includes('content') && value,
  );
  const text = content || contentField?.[1];
  return typeof text === 'string' ? text : undefined;
}

/** Returns what to show for a role's message, or undefined if the message is not visible. */
export function readRoleAction(message: LocalMessage): StoredAction | undefined {
  const recalled = parseRoleRecalledMessageAction(message);
  if (recalled) return recalled;

  const action = parseMessageContent(message.content);
  if (!VISIBLE_KINDS.has(action.type)) return undefined;
  if (action.type !== 'text') return action;
  const content = findText(action);
  // Roles reply with JSON actions. Plain text is the rest of an invalid reply, so hide it.
  return content && content !== message.content ? { ...action, content } : undefined;
}
