import type { ChatGroup, PickedRole } from '@/model';
import { accountAtom, store } from './accountState';
import { persistedAtom } from './persistedAtom';
import { STORAGE_KEYS } from './storageKeys';

export const groupsAtom = persistedAtom<ChatGroup[]>(STORAGE_KEYS.GROUPS, []);
export const groupPlusRedDotSeenAtom = persistedAtom(STORAGE_KEYS.GROUP_PLUS_RED_DOT_SEEN, false);
export const groupCreateEntryRedDotSeenAtom = persistedAtom(
  STORAGE_KEYS.GROUP_CREATE_ENTRY_RED_DOT_SEEN,
  false,
);

export const tempGroupMembersAtom = accountAtom<PickedRole[]>([]);
export const tempGroupMentionMembersAtom = accountAtom<PickedRole[]>([]);
export const pendingGroupMentionTextAtom = accountAtom<string | null>(null);

export const getGroups = (): ChatGroup[] => store.get(groupsAtom);

export const getGroupById = (id: string): ChatGroup | undefined =>
  getGroups().find((group) => group.id === id);

/** Finds a group by its `cid`, the id under which its messages are stored. */
export const getGroupByCid = (cid: string): ChatGroup | undefined =>
  getGroups().find((group) => group.cid === cid);
