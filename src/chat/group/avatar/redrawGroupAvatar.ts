import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import type { ChatGroup } from '@/model';
import { changeGroupOptimistically } from '../records/changeGroupOptimistically';
import { areGroupMembersSame } from '../records/fetchGroupMembers';
import { updateGroupAvatar } from '../records/groupApi';
import { findExistingGroup, updateGroup } from '../records/updateGroup';
import { toGroupAvatarItems, type GroupAvatarItem } from './avatarItems';
import { auditGroupAvatar, type GroupAvatarCreationResult } from './useGroupAvatarAudit';

/**
 * Creates a new avatar for a group from the avatars of its members and the user. The current screen
 * must contain a `GroupAvatarAuditComponent`, which draws the new avatar. Never rejects.
 */
export async function redrawGroupAvatar(
  groupId: string,
  userAvatar: GroupAvatarItem['avatar'],
): Promise<void> {
  const signal = getSessionSignal();
  const group = findExistingGroup(groupId);
  if (!group) return;
  const result = await auditGroupAvatar(toGroupAvatarItems(group.members, userAvatar));
  if (signal.aborted) return;

  // Discard the new avatar if the user has deleted the group or chosen another avatar meanwhile.
  const current = findExistingGroup(groupId);
  if (!current || current.avatar !== group.avatar) return;
  if (!areGroupMembersSame(current.members, group.members)) {
    // The new avatar shows the old members, so create another one.
    await redrawGroupAvatar(groupId, userAvatar);
    return;
  }
  await storeGroupAvatar(current, result);
}

/**
 * Stores a group's new avatar. If moderation has refused the avatar, this device shows a default
 * image, but the server keeps the old avatar.
 */
async function storeGroupAvatar(
  { id, cid }: ChatGroup,
  result: GroupAvatarCreationResult,
): Promise<void> {
  switch (result.status) {
    case 'created': {
      const { avatar } = result;
      // The changes of a group are sent one after another, so the server keeps the newest avatar.
      await changeGroupOptimistically(id, { avatar, avatarAuditRejected: false }, async () => {
        if (cid) await updateGroupAvatarOnServer(cid, avatar);
      });
      break;
    }
    case 'refused':
      updateGroup(id, { avatar: undefined, avatarAuditRejected: true, updatedAt: Date.now() });
      break;
    case 'unavailable':
    case 'noMembers':
      break;
  }
}

/**
 * Never rejects: after a failure, this device shows the new avatar until the next refresh of the
 * groups restores the server's old avatar.
 */
async function updateGroupAvatarOnServer(cid: string, avatar: string): Promise<void> {
  try {
    await updateGroupAvatar(cid, avatar);
  } catch (error) {
    logger.warning('[group] update group avatar failed', error);
  }
}
