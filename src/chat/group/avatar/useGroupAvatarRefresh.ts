import { getSessionSignal } from '@/core/events';
import { useProfile } from '@/core/profile';
import { getGroups } from '@/core/state';
import type { ChatGroup, Contact } from '@/model';
import { getStorableAvatarUrl, updateGroup } from '../records/updateGroup';
import { OffscreenAvatarRenderer } from './OffscreenAvatarRenderer';
import { redrawGroupAvatar } from './redrawGroupAvatar';

type ChangedRole = Pick<Contact, 'id' | 'name' | 'avatar'>;

/**
 * Returns functions that update the groups of a role after the user has changed the role. They never
 * reject. The caller must render `GroupAvatarAuditComponent`, in which the avatars are drawn.
 */
export function useGroupAvatarRefresh() {
  const { profile } = useProfile();

  /**
   * Updates the role's name and avatar in its groups, and redraws the avatars of these groups. This
   * also replaces avatars that the user has chosen, so that each group shows the role's new avatar.
   */
  const refreshGroupAvatarsForContact = async (role: ChangedRole): Promise<void> => {
    const signal = getSessionSignal();
    refreshGroupMembersForContact(role);
    for (const { id } of findGroupsWithRole(role)) {
      await redrawGroupAvatar(id, profile.avatar);
      if (signal.aborted) return;
    }
  };

  return {
    refreshGroupAvatarsForContact,
    refreshGroupMembersForContact,
    GroupAvatarAuditComponent: OffscreenAvatarRenderer,
  };
}

const findGroupsWithRole = ({ id }: ChangedRole): ChatGroup[] =>
  getGroups().filter(({ members }) => members.some(({ roleId }) => roleId === id));

/** Updates the role's name and avatar in the member lists of its groups. */
function refreshGroupMembersForContact(role: ChangedRole): void {
  const { id, name, avatar } = role;
  // Undefined if the role's avatar is a bundled image. Groups then show the app's icon.
  const storedAvatar = getStorableAvatarUrl(avatar);
  for (const group of findGroupsWithRole(role)) {
    updateGroup(group.id, ({ members }) => ({
      members: members.map((member) =>
        member.roleId === id
          ? { ...member, name: name || member.name, avatar: storedAvatar }
          : member,
      ),
      updatedAt: Date.now(),
    }));
  }
}
