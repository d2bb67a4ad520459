/*
 * Tracks which messages change while a page of server messages is loading. The page has the state
 * at the time of its request. Changes on this device since then are newer, even if they have reached
 * the server before the response arrives.
 */

const trackedIdSets = new Set<Set<string>>();

/**
 * Records that messages have changed. Must be called whenever this device changes or deletes
 * messages, and whenever the server has accepted a change.
 */
export const recordChanges = (messageIds: readonly string[]): void =>
  trackedIdSets.forEach((changedIds) => messageIds.forEach((id) => changedIds.add(id)));

/** Runs the work with a set that receives the ids of all messages that change in the meantime. */
export async function trackChanges<Result>(
  work: (changedIds: ReadonlySet<string>) => Promise<Result>,
): Promise<Result> {
  const changedIds = new Set<string>();
  trackedIdSets.add(changedIds);
  try {
    return await work(changedIds);
  } finally {
    trackedIdSets.delete(changedIds);
  }
}
