/**
 * The visible screens of each group, by the group's id on this device. A group briefly has two
 * visible screens while one of them opens above the other.
 */
const activeScreens = new Map<string, Set<symbol>>();

export const isGroupScreenActive = (groupId: string): boolean => activeScreens.has(groupId);

/** Marks a screen of the group as visible, until the returned function is called. */
export function registerGroupScreen(groupId: string): () => void {
  const screen = Symbol(groupId);
  const groupScreens = activeScreens.get(groupId) ?? new Set();
  activeScreens.set(groupId, groupScreens.add(screen));
  return () => {
    groupScreens.delete(screen);
    if (groupScreens.size === 0 && activeScreens.get(groupId) === groupScreens)
      activeScreens.delete(groupId);
  };
}
