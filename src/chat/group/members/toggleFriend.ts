import type { PickedRole } from '@/model';

export const EVERYONE_ID = '__everyone__';

/** Its name is stored and compared, so it reads the same in every language. */
export const EVERYONE: PickedRole = { id: EVERYONE_ID, name: '所有人' };

const has = (selection: readonly PickedRole[], id: string) =>
  selection.some((entry) => entry.id === id);

/**
 * What is selected after a press on an entry, or null when there is no room for it. Everyone stands
 * alone: it takes the place of single roles, and the next role takes its place.
 */
export function toggleFriend(
  selection: readonly PickedRole[],
  pressed: PickedRole,
  maxFriends: number,
): PickedRole[] | null {
  const { id } = pressed;
  if (has(selection, id)) return selection.filter((entry) => entry.id !== id);
  if (id === EVERYONE_ID || has(selection, EVERYONE_ID)) return [pressed];
  return selection.length < maxFriends ? [...selection, pressed] : null;
}
