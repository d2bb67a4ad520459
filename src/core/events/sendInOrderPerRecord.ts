import { getSessionSignal, memoizeUntilSignOut, rejectIfAborted, throwIfAborted } from './signals';

/**
 * The last request for each record, such as the profile. The next request for the same record is
 * sent only after the last one has ended, and a sign-out clears the map, so that the next user does
 * not have to wait.
 */
const getLastRequestPerRecord = memoizeUntilSignOut(() => new Map<string, Promise<unknown>>());

/**
 * Sends the changes of a record, such as the profile, one after another. Otherwise, an older change
 * could reach the server last and overwrite the user's last choice. When the session ends, drops
 * the changes that are not sent yet.
 */
export function sendInOrderPerRecord<Result>(
  record: string,
  send: () => Promise<Result>,
): Promise<Result> {
  const signal = getSessionSignal();
  const lastRequests = getLastRequestPerRecord();
  const previous = lastRequests.get(record) ?? Promise.resolve();
  const request = previous.then(() => {
    throwIfAborted(signal);
    return rejectIfAborted(signal, send());
  });
  // Send the next change even if this request fails.
  const settled = request
    .catch(() => undefined)
    .then(() => {
      if (lastRequests.get(record) === settled) lastRequests.delete(record);
    });
  lastRequests.set(record, settled);
  return request;
}

/**
 * Waits until all changes that `sendInOrderPerRecord` is sending have been accepted or rejected, for
 * records whose names begin with `prefix`. Call this before fetching these records, because the
 * response could still contain the old values. Rejects if the user signs out.
 */
export async function waitForChangesInFlight(prefix: string): Promise<void> {
  const signal = getSessionSignal();
  for (;;) {
    const requests = [...getLastRequestPerRecord()].filter(([record]) => record.startsWith(prefix));
    if (requests.length === 0) return;
    // Check again afterwards, because the user may make further changes in the meantime.
    await rejectIfAborted(signal, Promise.all(requests.map(([, settled]) => settled)));
  }
}
