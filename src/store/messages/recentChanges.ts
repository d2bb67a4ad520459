/*
 * Tracks which messages change while a page of server messages is loading. The page contains the
 * state at the time of its request, so changes on this device since then are newer and must be
 * kept.
 */

const changedMessageIdsOfRunningTasks = new Set<Set<string>>();

/**
 * Call this before storing a change on this device, and again if the server accepts the change
 * later. Otherwise, an older response of the server could overwrite the change.
 */
export const recordMessageChanges = (messageIds: readonly string[]): void =>
  changedMessageIdsOfRunningTasks.forEach((changedIds) =>
    messageIds.forEach((id) => changedIds.add(id)),
  );

/**
 * Runs `work`, and passes it a set of message ids. While `work` is running, the ids of all changed
 * messages are added to this set, so that `work` can ignore outdated copies from the server.
 */
export async function runTaskAndCollectChangedMessages<Result>(
  work: (changedIds: ReadonlySet<string>) => Promise<Result>,
): Promise<Result> {
  const changedIds = new Set<string>();
  changedMessageIdsOfRunningTasks.add(changedIds);
  try {
    return await work(changedIds);
  } finally {
    changedMessageIdsOfRunningTasks.delete(changedIds);
  }
}
