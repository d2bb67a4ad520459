import { getKindsWhere, parseMessageContent, type LocalMessage, type StoredAction } from '@/model';
import { parseRoleRecalledMessageAction } from '@/store/sync';

const SHOWN = getKindsWhere('isShownFromRole');

/** Models now and then write their words under another name, such as "text_content". */
function findText(action: StoredAction): string | undefined {
  const { content, ...others } = action as { content?: unknown };
  const named = Object.entries(others).find(([name, value]) => name.includes('content') && value);
  const text = content || named?.[1];
  return typeof text === 'string' ? text : undefined;
}

/** What a role's message shows, or nothing for those that are not for the eye. */
export function readRoleAction(message: LocalMessage): StoredAction | undefined {
  const recalled = parseRoleRecalledMessageAction(message);
  if (recalled) return recalled;

  const action = parseMessageContent(message.content);
  if (!SHOWN.has(action.type)) return undefined;
  if (action.type !== 'text') return action;
  const content = findText(action);
  // Roles speak in actions, so that bare words are the rest of a broken reply.
  return content && content !== message.content ? { ...action, content } : undefined;
}
