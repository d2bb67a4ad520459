import { getContacts } from '@/core/state';
import type { Contact, GroupMember, PickedRole } from '@/model';
import type { NewGroupMember } from '../records/groupApi';
import { toStoredAvatar } from '../records/readGroupMembers';

interface ResolvedMembers {
  members: GroupMember[];
  /** The same roles as the server knows them, or null when it does not know all of them. */
  serverMembers: NewGroupMember[] | null;
  roles: Contact[];
}

/** What the device and the server keep of the chosen roles, in the order of choosing. */
export function resolveMembers(selected: readonly PickedRole[]): ResolvedMembers {
  const contacts = new Map(getContacts().map((contact) => [contact.id, contact]));
  const roles = selected.flatMap(({ id }) => contacts.get(id) ?? []);
  const serverIds = roles.flatMap(({ serverId }) => serverId ?? []);
  return {
    roles,
    members: selected.map(({ id, name, avatar }) => ({
      roleId: id,
      name,
      ...toStoredAvatar(avatar),
      cid: contacts.get(id)?.cid,
    })),
    serverMembers:
      serverIds.length === selected.length
        ? serverIds.map((memberId) => ({ memberId, memberType: 'BOT' }))
        : null,
  };
}
