/*
 * Ensures that uploads, edits and deletions of the same message run one after another. If they ran
 * at the same time, they could reach the server in the wrong order, and an older state would
 * overwrite a newer one.
 */

/**
 * For each message id, a promise that resolves when the current request about the message has
 * ended.
 */
const messageRequestsInFlight = new Map<string, Promise<void>>();

export const hasRequestInFlight = (messageId: string): boolean =>
  messageRequestsInFlight.has(messageId);

/**
 * Waits until no other request about these messages is in flight, then calls `request`. `request`
 * must read the messages again, because they may have changed in the meantime.
 *
 * `request` must always end (API requests have a timeout), and must not call this function for the
 * same messages. Otherwise, later requests would wait forever.
 */
export async function runRequestWithMessageLocks<Result>(
  messageIds: readonly string[],
  request: () => Promise<Result>,
): Promise<Result> {
  for (;;) {
    const otherRequests = messageIds.flatMap((id) => messageRequestsInFlight.get(id) ?? []);
    if (otherRequests.length === 0) break;
    await Promise.all(otherRequests);
  }
  let markEnded = () => {};
  const ended = new Promise<void>((resolve) => {
    markEnded = resolve;
  });
  messageIds.forEach((id) => messageRequestsInFlight.set(id, ended));
  try {
    return await request();
  } finally {
    messageIds.forEach((id) => messageRequestsInFlight.delete(id));
    markEnded();
  }
}
