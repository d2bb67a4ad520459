import { useCallback } from 'react';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { useProfile } from '@/core/profile';
import { getGroupById, getGroups } from '@/core/state';
import type { ChatGroup, Contact } from '@/model';
import { changeGroup } from '../records/changeGroup';
import { updateGroupAvatar } from '../records/groupApi';
import { toStoredAvatar } from '../records/readGroupMembers';
import { toAvatarItems } from './avatarItems';
import { useGroupAvatarAudit, type GroupAvatarAudit } from './useGroupAvatarAudit';

type ChangedRole = Pick<Contact, 'id' | 'name' | 'avatar'>;

const findGroupsOf = ({ id }: ChangedRole): ChatGroup[] =>
  getGroups().filter(({ members }) => members.some(({ roleId }) => roleId === id));

/** The group knows the role as it is now. */
function updateMember(groupId: string, { id, name, avatar }: ChangedRole): void {
  const { avatar: face } = toStoredAvatar(avatar);
  changeGroup(groupId, ({ members }) => ({
    members: members.map((member) =>
      member.roleId === id ? { ...member, name: name || member.name, avatar: face } : member,
    ),
    updatedAt: Date.now(),
  }));
}

/** A picture goes only when a new one came or was refused, and not because the network failed. */
function toChanges({ avatar, isRefused }: GroupAvatarAudit): Partial<ChatGroup> | undefined {
  if (avatar) return { avatar, avatarAuditRejected: false };
  return isRefused && { avatar: undefined, avatarAuditRejected: true };
}

/** Makes groups new pictures, and brings a changed role to the groups that it is in. */
export function useGroupAvatarRefresh() {
  const { profile } = useProfile();
  const { auditGroupAvatar, GroupAvatarAuditComponent } = useGroupAvatarAudit();

  const refreshGroupMembersForContact = useCallback((contact: ChangedRole): void => {
    for (const { id } of findGroupsOf(contact)) updateMember(id, contact);
  }, []);

  const makeGroupAvatar = useCallback(
    async (id: string): Promise<void> => {
      const signal = getSessionSignal();
      const group = getGroupById(id);
      // Nobody sees a dismissed group any more, and the server no longer knows it.
      if (!group || group.deleted) return;
      const audit = await auditGroupAvatar(toAvatarItems(group.members, profile.avatar));
      const changes = toChanges(audit);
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
      for (const { id } of findGroupsOf(contact)) {
        await makeGroupAvatar(id);
        if (signal.aborted) return;
      }
    },
    [makeGroupAvatar, refreshGroupMembersForContact],
  );

  return {
    makeGroupAvatar,
    refreshGroupAvatarsForContact,
    refreshGroupMembersForContact,
    GroupAvatarAuditComponent,
  };
}
