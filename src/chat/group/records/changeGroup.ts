import { getGroupById, groupsAtom, store } from '@/core/state';
import type { ChatGroup } from '@/model';

type GroupUpdate = Partial<ChatGroup>;

/** The preview is either words or a text to translate, so that one takes the other's place. */
function withoutOldPreview(update: GroupUpdate): GroupUpdate {
  if (update.lastMessage !== undefined) return { lastMessageI18n: undefined, ...update };
  if (update.lastMessageI18n !== undefined) return { lastMessage: undefined, ...update };
  return update;
}

/** The record as it is stored: without the fields that say nothing. */
export const dropAbsentFields = (group: ChatGroup): ChatGroup =>
  Object.fromEntries(
    Object.entries(group).filter(([, value]) => value !== undefined),
  ) as unknown as ChatGroup;

/**
 * Changes a group by its local id, from the record as it is now. A field that becomes undefined is
 * removed, and what changes nothing is not written.
 */
export function changeGroup(
  groupId: string,
  update: GroupUpdate | ((group: ChatGroup) => GroupUpdate),
): void {
  const group = getGroupById(groupId);
  if (!group) return;
  const changes = withoutOldPreview(typeof update === 'function' ? update(group) : update);
  const changed = dropAbsentFields({ ...group, ...changes });
  if (JSON.stringify(changed) === JSON.stringify(group)) return;
  store.set(groupsAtom, (groups) => groups.map((one) => (one.id === groupId ? changed : one)));
}

/** Under which id the group's messages are stored. */
export const getGroupChatId = (groupId: string): string => getGroupById(groupId)?.cid || groupId;
