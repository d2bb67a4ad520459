/*
 * Uploads, edits and deletions of one message go one after another. Two at a time could reach the
 * server in any order, and the older one would have the last word.
 */

/** By message, the end of the request that changes it on the server. */
const underWay = new Map<string, Promise<void>>();

/** Whether the server is about to learn something of the message. */
export const isUnderWay = (messageId: string): boolean => underWay.has(messageId);

/**
 * Does the work, which tells the server of the messages, once no other request is about any of
 * them. What they say may have changed by then, so the work reads them anew.
 */
export async function afterOtherRequests<Result>(
  messageIds: readonly string[],
  work: () => Promise<Result>,
): Promise<Result> {
  for (;;) {
    const others = messageIds.flatMap((id) => underWay.get(id) ?? []);
    if (others.length === 0) break;
    await Promise.all(others);
  }
  let end = () => {};
  const ended = new Promise<void>((resolve) => {
    end = resolve;
  });
  messageIds.forEach((id) => underWay.set(id, ended));
  try {
    return await work();
  } finally {
    messageIds.forEach((id) => underWay.delete(id));
    end();
  }
}
