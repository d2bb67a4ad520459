/**
 * The visible screens of each group, by the group's id on this device. A group briefly has two
 * visible screens while one of them opens above the other.
 */
const visibleScreenIdsByGroupId = new Map<string, Set<symbol>>();

export const isGroupScreenActive = (groupId: string): boolean =>
  visibleScreenIdsByGroupId.has(groupId);

/** Marks a screen of the group as visible, until the returned function is called. */
export function markGroupScreenVisible(groupId: string): () => void {
  const screen = Symbol(groupId);
  const groupScreens = visibleScreenIdsByGroupId.get(groupId) ?? new Set();
  visibleScreenIdsByGroupId.set(groupId, groupScreens.add(screen));
  return () => {
    groupScreens.delete(screen);
    if (groupScreens.size === 0 && visibleScreenIdsByGroupId.get(groupId) === groupScreens)
      visibleScreenIdsByGroupId.delete(groupId);
  };
}
