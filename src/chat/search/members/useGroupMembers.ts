/*
 * Joins the members stored for the context's group with an entry built from `me`, so that callers
 * get both in one list.
 */
import { groupsAtom, useAtomValue } from '@/core/state';
import type { GroupMember } from '@/model';
import { GROUP_SELF_MEMBER_ID } from '../../group/records/groupConstants';
import type { ChatSearchContext } from '../data/useChatSearchContext';
import { useChatParticipants } from '../data/useChatParticipants';

/** Returns all members of the group. The user is the last member. */
export function useGroupMembers(context: ChatSearchContext): GroupMember[] {
  const { me } = useChatParticipants(context);
  const group = useAtomValue(groupsAtom).find(({ id }) => id === context.groupId);
  const user = { roleId: GROUP_SELF_MEMBER_ID, name: me.name, avatar: me.avatar };
  // If no group has this id, the result holds the user alone.
  return [...(group?.members ?? []), user];
}
