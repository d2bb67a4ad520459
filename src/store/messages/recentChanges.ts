/*
 * Tracks which messages change while a page of server messages is loading. The page contains the
 * state at the time of its request, so changes on this device since then are newer and must be
 * kept.
 */

const changedMessageIdCollectors = new Set<Set<string>>();

/**
 * Records that messages have changed, for all running calls of `runTaskAndCollectChangedMessages`. Call
 * this whenever this device changes or deletes messages, and whenever the server has accepted a
 * change.
 */
export const recordMessageChanges = (messageIds: readonly string[]): void =>
  changedMessageIdCollectors.forEach((changedIds) =>
    messageIds.forEach((id) => changedIds.add(id)),
  );

/**
 * Runs `work`, and collects the ids of all messages that change while it is running. `work`
 * receives the set of these ids.
 */
export async function runTaskAndCollectChangedMessages<Result>(
  work: (changedIds: ReadonlySet<string>) => Promise<Result>,
): Promise<Result> {
  const changedIds = new Set<string>();
  changedMessageIdCollectors.add(changedIds);
  try {
    return await work(changedIds);
  } finally {
    changedMessageIdCollectors.delete(changedIds);
  }
}
