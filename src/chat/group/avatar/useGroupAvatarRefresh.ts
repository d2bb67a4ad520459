import { useCallback } from 'react';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { useProfile } from '@/core/profile';
import { getGroupById, getGroups } from '@/core/state';
import type { ChatGroup, Contact } from '@/model';
import { areGroupMembersSame } from '../records/fetchGroupMembers';
import { getStorableAvatarUrl, updateGroup } from '../records/updateGroup';
import { updateGroupAvatar } from '../records/groupApi';
import { toGroupAvatarItems, type GroupAvatarItem } from './avatarItems';
import {
  useGroupAvatarAudit,
  type CreateGroupAvatarFunction,
  type GroupAvatarCreationResult,
} from './useGroupAvatarAudit';

type ChangedRole = Pick<Contact, 'id' | 'name' | 'avatar'>;

const findGroupsWithRole = ({ id }: ChangedRole): ChatGroup[] =>
  getGroups().filter(({ members }) => members.some(({ roleId }) => roleId === id));

function updateGroupMember(groupId: string, { id, name, avatar }: ChangedRole): void {
  // Undefined if the role's avatar is a bundled image. Groups then show the app's icon.
  const storedAvatar = getStorableAvatarUrl(avatar);
  updateGroup(groupId, ({ members }) => ({
    members: members.map((member) =>
      member.roleId === id
        ? { ...member, name: name || member.name, avatar: storedAvatar }
        : member,
    ),
    updatedAt: Date.now(),
  }));
}

/**
 * Sends a group's new avatar to the server. Never rejects: after a failure, this device shows the
 * new avatar until the next refresh of the groups restores the server's old avatar.
 */
async function updateGroupAvatarOnServer(cid: string, avatar: string): Promise<void> {
  try {
    await updateGroupAvatar(cid, avatar);
  } catch (error) {
    logger.warning('[group] update group avatar failed', error);
  }
}

/**
 * Stores a group's new avatar on this device and on the server. If moderation has refused the new
 * avatar, this device shows a default image instead, and the server keeps the old avatar.
 */
async function storeGroupAvatar(
  { id, cid }: ChatGroup,
  result: GroupAvatarCreationResult,
): Promise<void> {
  const updatedAt = Date.now();
  switch (result.status) {
    case 'created':
      updateGroup(id, { avatar: result.avatar, avatarAuditRejected: false, updatedAt });
      if (cid) await updateGroupAvatarOnServer(cid, result.avatar);
      break;
    case 'refused':
      updateGroup(id, { avatar: undefined, avatarAuditRejected: true, updatedAt });
      break;
    case 'unavailable':
    case 'noMembers':
      break;
  }
}

function refreshGroupMembersForContact(contact: ChangedRole): void {
  for (const { id } of findGroupsWithRole(contact)) updateGroupMember(id, contact);
}

/**
 * Draws a group's avatar from the current avatars of its members and the user, and stores it. Never
 * rejects.
 */
async function drawAndStoreGroupAvatar(
  groupId: string,
  userAvatar: GroupAvatarItem['avatar'],
  auditGroupAvatar: CreateGroupAvatarFunction,
): Promise<void> {
  const signal = getSessionSignal();
  const group = getGroupById(groupId);
  if (!group || group.deleted) return;
  const result = await auditGroupAvatar(toGroupAvatarItems(group.members, userAvatar));
  if (signal.aborted) return;

  const current = getGroupById(groupId);
  // If the group's avatar has changed in the meantime, for example because the user has chosen an
  // image, keep the new avatar.
  if (!current || current.avatar !== group.avatar) return;
  if (!areGroupMembersSame(current.members, group.members)) {
    // The drawing shows the old members, so draw again.
    await drawAndStoreGroupAvatar(groupId, userAvatar, auditGroupAvatar);
    return;
  }
  await storeGroupAvatar(group, result);
}

/**
 * Returns functions that update groups after a role has changed. The functions never reject. The
 * caller must render `GroupAvatarAuditComponent`, which draws the avatars.
 * - `refreshGroupMembersForContact` updates the role's name and avatar in the lists of members.
 * - `refreshGroupAvatarsForContact` also draws new avatars for the role's groups.
 * - `createGroupAvatar` draws and stores a new avatar for one group.
 */
export function useGroupAvatarRefresh() {
  const { profile } = useProfile();
  const { auditGroupAvatar, GroupAvatarAuditComponent } = useGroupAvatarAudit();

  const createGroupAvatar = useCallback(
    (id: string): Promise<void> => drawAndStoreGroupAvatar(id, profile.avatar, auditGroupAvatar),
    [auditGroupAvatar, profile.avatar],
  );

  const refreshGroupAvatarsForContact = useCallback(
    async (contact: ChangedRole): Promise<void> => {
      const signal = getSessionSignal();
      refreshGroupMembersForContact(contact);
      for (const { id } of findGroupsWithRole(contact)) {
        await createGroupAvatar(id);
        if (signal.aborted) return;
      }
    },
    [createGroupAvatar],
  );

  return {
    createGroupAvatar,
    refreshGroupAvatarsForContact,
    refreshGroupMembersForContact,
    GroupAvatarAuditComponent,
  };
}
