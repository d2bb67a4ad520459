/*
 * Looks up the group of the search in the shared state and appends an entry for `me`, whose name
 * and avatar come from `usePeople`.
 */
import { groupsAtom, useAtomValue } from '@/core/state';
import type { GroupMember } from '@/model';
import { GROUP_SELF_MEMBER_ID } from '../../group/records/groupConstants';
import type { ChatSearchContext } from '../data/useChatSearchContext';
import { usePeople } from '../data/usePeople';

/** Everybody in the group of a search, the user last. */
export function useGroupPeople(context: ChatSearchContext): GroupMember[] {
  const { me } = usePeople(context);
  const group = useAtomValue(groupsAtom).find(({ id }) => id === context.groupId);
  const user = { roleId: GROUP_SELF_MEMBER_ID, name: me.name, avatar: me.avatar };
  // Spreading copies the stored array, so appending the user leaves it unchanged.
  return [...(group?.members ?? []), user];
}
