import type { ChatGroup, RoleSummary } from '@/model';
import { atomStore, createAtomResetOnSignOut } from './accountState';
import { createPersistedAtom } from './createPersistedAtom';
import { STORAGE_KEYS } from './storageKeys';

export const groupsAtom = createPersistedAtom<ChatGroup[]>(STORAGE_KEYS.GROUPS, []);
/** Whether the user has opened the "+" menu. Its button has a red dot until then. */
export const groupPlusRedDotSeenAtom = createPersistedAtom(
  STORAGE_KEYS.GROUP_PLUS_RED_DOT_SEEN,
  false,
);
/** Whether the user has pressed the menu entry "new group", which has a red dot until then. */
export const groupCreateEntryRedDotSeenAtom = createPersistedAtom(
  STORAGE_KEYS.GROUP_CREATE_ENTRY_RED_DOT_SEEN,
  false,
);

/**
 * The roles that are being added to a new or existing group. Empty until the user has confirmed the
 * selection.
 */
export const tempGroupMembersAtom = createAtomResetOnSignOut<RoleSummary[]>([]);
/** The members that the user has decided to mention. Cleared when the mention is created. */
export const tempGroupMentionMembersAtom = createAtomResetOnSignOut<RoleSummary[]>([]);
/** The text to insert into the group's composer after the user has chosen whom to mention. */
export const pendingGroupMentionTextAtom = createAtomResetOnSignOut<string | null>(null);

export const getGroups = (): ChatGroup[] => atomStore.get(groupsAtom);

export const getGroupById = (id: string): ChatGroup | undefined =>
  getGroups().find((group) => group.id === id);

/** Finds a group by its `cid`, the id under which its messages are stored. */
export const getGroupByCid = (cid: string): ChatGroup | undefined =>
  getGroups().find((group) => group.cid === cid);
