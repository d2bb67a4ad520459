/** The screens in front, by the group's id on this device. One may just be covering another. */
const screens = new Map<string, Set<symbol>>();

export const isGroupScreenActive = (groupId: string): boolean => screens.has(groupId);

/** A screen of the group comes to the front, until the returned function is called. */
export function showGroupScreen(groupId: string): () => void {
  const screen = Symbol(groupId);
  const inFront = screens.get(groupId) ?? new Set();
  screens.set(groupId, inFront.add(screen));
  return () => {
    inFront.delete(screen);
    if (inFront.size === 0 && screens.get(groupId) === inFront) screens.delete(groupId);
  };
}
