import { getContacts } from '@/core/state';
import type { Contact, GroupMember, RoleSummary } from '@/model';
import { getStorableAvatarUrl } from '../records/updateGroup';
import type { NewGroupMember } from '../records/groupApi';

/** Returned if a group could not be created, or if no roles could be added to an existing group. */
export interface GroupActionFailure<Reason extends string> {
  ok: false;
  error: Reason;
  /**
   * The error of the failed request, if there was one. Pass it to `showErrorToast`, which shows
   * each error only once.
   */
  cause?: unknown;
}

interface ConvertedGroupMembers {
  /** The selected roles, as this device stores them in a group. */
  members: GroupMember[];
  /** The selected roles in the server's format. Null if some of them have no id on the server. */
  serverMembers: NewGroupMember[] | null;
  roles: Contact[];
}

export function convertSelectedRolesToGroupMembers(
  selected: readonly RoleSummary[],
): ConvertedGroupMembers {
  const contacts = new Map(getContacts().map((contact) => [contact.id, contact]));
  const members = selected.map(({ id, name, avatar }) => ({
    roleId: id,
    name,
    avatar: getStorableAvatarUrl(avatar),
    cid: contacts.get(id)?.cid,
  }));
  const roles = selected.flatMap(({ id }) => contacts.get(id) ?? []);
  const serverIds = roles.flatMap(({ serverId }) => serverId ?? []);
  const areAllKnown = serverIds.length === selected.length;
  const serverMembers = serverIds.map((memberId) => ({ memberId, memberType: 'BOT' as const }));
  return { members, serverMembers: areAllKnown ? serverMembers : null, roles };
}
