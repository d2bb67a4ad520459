import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import type { ChatGroup } from '@/model';
import { changeGroupOptimistically } from '../records/changeGroupOptimistically';
import { areGroupMembersSame } from '../records/fetchGroupMembers';
import { updateGroupAvatar } from '../records/groupApi';
import { findExistingGroup, updateGroup } from '../records/updateGroup';
import { toGroupAvatarItems, type GroupAvatarItem } from './avatarItems';
import { createGroupAvatar } from './createGroupAvatar';

/**
 * Replaces a group's avatar with a new one, made of the avatars of its members and the user. Keeps
 * the old avatar if this fails, for example because the current screen contains no
 * `OffscreenAvatarRenderer`. Never rejects.
 */
export async function redrawGroupAvatar(
  groupId: string,
  userAvatar: GroupAvatarItem['avatar'],
): Promise<void> {
  const signal = getSessionSignal();
  const group = findExistingGroup(groupId);
  if (!group) return;
  const created = await createGroupAvatar(toGroupAvatarItems(group.members, userAvatar));
  if (signal.aborted) return;

  // Discard the new avatar if the user has deleted the group or chosen another avatar meanwhile.
  const current = findExistingGroup(groupId);
  if (!current || current.avatar !== group.avatar) return;
  if (!areGroupMembersSame(current.members, group.members)) {
    // The new avatar shows the old members, so create another one.
    await redrawGroupAvatar(groupId, userAvatar);
    return;
  }
  if (created.avatar) {
    await storeGroupAvatar(current, created.avatar);
  } else if (created.avatarAuditRejected) {
    // The server keeps the old avatar. As long as `avatarAuditRejected` is set, this device shows
    // the app's icon instead.
    updateGroup(groupId, { avatar: undefined, avatarAuditRejected: true, updatedAt: Date.now() });
  }
}

/**
 * Stores the avatar on this device and on the server. If the server cannot be reached, this device
 * shows the new avatar until the next refresh of the groups. Never rejects.
 */
async function storeGroupAvatar({ id, cid }: ChatGroup, avatar: string): Promise<void> {
  const sendToServer = async () => {
    try {
      if (cid) await updateGroupAvatar(cid, avatar);
    } catch (error) {
      logger.warning('[group] update group avatar failed', error);
    }
  };
  // The changes of a group are sent one after another, so the server keeps the newest avatar.
  await changeGroupOptimistically(id, { avatar, avatarAuditRejected: false }, sendToServer);
}
