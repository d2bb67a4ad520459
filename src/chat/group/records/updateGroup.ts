import { atomStore, getGroupById, groupsAtom } from '@/core/state';
import type { ChatGroup } from '@/model';

type GroupUpdate = Partial<ChatGroup>;

/**
 * A group's preview is either a text (`lastMessage`) or a translation key (`lastMessageI18n`). When
 * an update sets one field, clears the other field.
 */
function clearOldPreviewIfNewOneIsSet(update: GroupUpdate): GroupUpdate {
  if (update.lastMessage !== undefined) return { lastMessageI18n: undefined, ...update };
  if (update.lastMessageI18n !== undefined) return { lastMessage: undefined, ...update };
  return update;
}

/**
 * Removes fields that are undefined. Groups are stored and compared as JSON, which has no undefined
 * values.
 */
export const removeUndefinedGroupFields = (group: ChatGroup): ChatGroup =>
  Object.fromEntries(
    Object.entries(group).filter(([, value]) => value !== undefined),
  ) as unknown as ChatGroup;

/**
 * Changes a group's record. Fields that are set to undefined are removed. Writes nothing if the
 * record stays the same, for example if the update is `{}`.
 */
export function updateGroup(
  groupId: string,
  update: GroupUpdate | ((group: ChatGroup) => GroupUpdate),
): void {
  const group = getGroupById(groupId);
  if (!group) return;
  const changes = clearOldPreviewIfNewOneIsSet(
    typeof update === 'function' ? update(group) : update,
  );
  const changed = removeUndefinedGroupFields({ ...group, ...changes });
  if (JSON.stringify(changed) === JSON.stringify(group)) return;
  atomStore.set(groupsAtom, (groups) =>
    groups.map((known) => (known.id === groupId ? changed : known)),
  );
}

export function findExistingGroup(groupId: string): ChatGroup | undefined {
  const group = getGroupById(groupId);
  return group?.deleted ? undefined : group;
}

/**
 * Returns the avatar if it may be stored in a group's record or in a message. Bundled images are
 * numbers that change with each build, so they must not be stored.
 */
export const getStorableAvatarUrl = (avatar: unknown): string | undefined =>
  typeof avatar === 'string' && avatar ? avatar : undefined;

/** Returns the id under which the group's messages are stored. */
export const getGroupChatId = (groupId: string, group = getGroupById(groupId)): string =>
  group?.cid || groupId;
