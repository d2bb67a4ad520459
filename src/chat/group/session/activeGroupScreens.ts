/**
 * The visible screens of each group, by the group's id on this device. A group briefly has two
 * visible screens while one of them opens above the other.
 */
const visibleScreens = new Map<string, Set<symbol>>();

export const isGroupScreenActive = (groupId: string): boolean => visibleScreens.has(groupId);

/** Marks a screen of the group as visible, until the returned function is called. */
export function markGroupScreenVisible(groupId: string): () => void {
  const screen = Symbol(groupId);
  const groupScreens = visibleScreens.get(groupId) ?? new Set();
  visibleScreens.set(groupId, groupScreens.add(screen));
  return () => {
    groupScreens.delete(screen);
    if (groupScreens.size === 0 && visibleScreens.get(groupId) === groupScreens)
      visibleScreens.delete(groupId);
  };
}
