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
 * Replaces a group's avatar by a new drawing of its members and the user. The current screen must
 * contain a `GroupAvatarAuditComponent`. Never rejects.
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

  const current = findExistingGroup(groupId);
  // If the user has chosen an image during the drawing, keep the image.
  if (!current || current.avatar !== group.avatar) return;
  const isOutdated = !areGroupMembersSame(current.members, group.members);
  if (isOutdated) await redrawGroupAvatar(groupId, userAvatar);
  else await storeGroupAvatar(current, result);
}

/**
 * Stores a group's new avatar on this device and on the server. If moderation has refused the new
 * avatar, this device shows a default image instead, and the server keeps the old avatar.
 */
async function storeGroupAvatar(
  { id, cid }: ChatGroup,
  result: GroupAvatarCreationResult,
): Promise<void> {
  switch (result.status) {
    case 'created': {
      const { avatar } = result;
      // Sends the avatar in order with the images that the user chooses for the group.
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
