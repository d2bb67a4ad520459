/*
 * A page of the server is as old as the request for it. What is changed on the device while the
 * page is under way is newer, also when the change has reached the server by the time it arrives.
 */

const watches = new Set<Set<string>>();

/** Called whenever the device changes or deletes messages, and when the server has a change. */
export const noteChanges = (messageIds: readonly string[]): void =>
  watches.forEach((changedIds) => messageIds.forEach((id) => changedIds.add(id)));

/** Does the work, which is told the ids of all messages that have changed since it began. */
export async function watchingChanges<Result>(
  work: (changedIds: ReadonlySet<string>) => Promise<Result>,
): Promise<Result> {
  const changedIds = new Set<string>();
  watches.add(changedIds);
  try {
    return await work(changedIds);
  } finally {
    watches.delete(changedIds);
  }
}
