import { getGroupById } from '@/core/state';
import type { ChatGroup, GroupMember } from '@/model';
import { fetchGroupMembers } from '../records/fetchGroupMembers';
import { updateGroup } from '../records/updateGroup';

/** Thrown when all roles of a group have been deleted. */
export class EmptyGroupError extends Error {}

/**
 * Returns the group's members. If this device does not have them yet, fetches and stores them.
 * Resolves to an empty list if the request fails. Rejects if the group has no members.
 */
export async function getOrFetchMembers(group: ChatGroup): Promise<GroupMember[]> {
  if (group.members.length > 0) return group.members;
  const fetched = await fetchGroupMembers(group);
  // During the request, the group's screen may have stored the members.
  const stored = getGroupById(group.id)?.members ?? [];
  if (stored.length > 0) return stored;
  if (fetched?.length === 0) throw new EmptyGroupError();
  if (fetched) updateGroup(group.id, { members: fetched });
  return fetched ?? [];
}
