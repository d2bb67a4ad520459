import type { GroupMember, RoleSummary } from '@/model';

export const EVERYONE_ID = '__everyone__';

/**
 * The entry "Everyone", which selects all members. The name must be the same in all languages,
 * because stored messages contain this name.
 */
export const EVERYONE_OPTION: RoleSummary = { id: EVERYONE_ID, name: '所有人' };

/** Returns the names that the user can mention with "@" in a group. */
export const getMentionableNames = (members: readonly GroupMember[]): string[] => [
  ...members.map(({ name }) => name),
  EVERYONE_OPTION.name,
];

const isInSelection = (selection: readonly RoleSummary[], id: string): boolean =>
  selection.some((entry) => entry.id === id);

export const isEveryoneSelected = (selection: readonly RoleSummary[]): boolean =>
  isInSelection(selection, EVERYONE_ID);

/**
 * Returns the selection after a press on an entry, or null if too many roles would be selected.
 * "Everyone" and single roles cannot be selected together, so each deselects the other.
 */
export function toggleFriend(
  selection: readonly RoleSummary[],
  pressed: RoleSummary,
  maxFriends: number,
): RoleSummary[] | null {
  const { id } = pressed;
  if (isInSelection(selection, id)) return selection.filter((entry) => entry.id !== id);
  if (id === EVERYONE_ID || isEveryoneSelected(selection)) return [pressed];
  return selection.length < maxFriends ? [...selection, pressed] : null;
}
