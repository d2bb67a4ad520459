import { useCallback } from 'react';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { useProfile } from '@/core/profile';
import { getGroupById, getGroups } from '@/core/state';
import type { ChatGroup, Contact } from '@/model';
import { changeGroup } from '../records/changeGroup';
import { updateGroupAvatar } from '../records/groupApi';
import { getStorableAvatar } from '../records/fetchGroupMembers';
import { toAvatarItems } from './avatarItems';
import { useGroupAvatarAudit, type GroupAvatarResult } from './useGroupAvatarAudit';

type ChangedRole = Pick<Contact, 'id' | 'name' | 'avatar'>;

const findGroupsWithRole = ({ id }: ChangedRole): ChatGroup[] =>
  getGroups().filter(({ members }) => members.some(({ roleId }) => roleId === id));

/** Updates a role's name and avatar in a group. */
function updateMember(groupId: string, { id, name, avatar }: ChangedRole): void {
  const storedAvatar = getStorableAvatar(avatar);
  changeGroup(groupId, ({ members }) => ({
    members: members.map((member) =>
      member.roleId === id
        ? { ...member, name: name || member.name, avatar: storedAvatar }
        : member,
    ),
    updatedAt: Date.now(),
  }));
}

/**
 * Returns the changes to a group's record. Returns undefined if the avatar could not be created, so
 * that the group keeps its old avatar.
 */
function getAvatarChanges({
  avatar,
  isRefused,
}: GroupAvatarResult): Partial<ChatGroup> | undefined {
  if (avatar) return { avatar, avatarAuditRejected: false };
  return isRefused && { avatar: undefined, avatarAuditRejected: true };
}

/**
 * Returns functions that update the groups after a role's name or avatar has changed, and a
 * function that creates the avatar of one group. The functions never reject. The caller must mount
 * `GroupAvatarAuditComponent`.
 */
export function useGroupAvatarRefresh() {
  const { profile } = useProfile();
  const { auditGroupAvatar, GroupAvatarAuditComponent } = useGroupAvatarAudit();

  const refreshGroupMembersForContact = useCallback((contact: ChangedRole): void => {
    for (const { id } of findGroupsWithRole(contact)) updateMember(id, contact);
  }, []);

  const createGroupAvatar = useCallback(
    async (id: string): Promise<void> => {
      const signal = getSessionSignal();
      const group = getGroupById(id);
      // Skip dismissed groups, which the server has deleted.
      if (!group || group.deleted) return;
      const audit = await auditGroupAvatar(toAvatarItems(group.members, profile.avatar));
      const changes = getAvatarChanges(audit);
      if (signal.aborted || !changes) return;
      changeGroup(id, { ...changes, updatedAt: Date.now() });
      if (!audit.avatar || !group.cid) return;
      try {
        await updateGroupAvatar(group.cid, audit.avatar);
      } catch (error) {
        logger.warning('[group] update group avatar failed', error);
      }
    },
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
    [createGroupAvatar, refreshGroupMembersForContact],
  );

  return {
    makeGroupAvatar: createGroupAvatar,
    refreshGroupAvatarsForContact,
    refreshGroupMembersForContact,
    GroupAvatarAuditComponent,
  };
}
