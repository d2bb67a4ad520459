import { getSessionSignal, memoizeUntilSignOut, rejectIfAborted, throwIfAborted } from './signals';

/**
 * Returns a map from each record that is being changed, such as the profile, to a promise that
 * resolves when the last request for this record has ended. A sign-out clears the map, so that the
 * next user does not have to wait.
 */
const getRequestEnds = memoizeUntilSignOut(() => new Map<string, Promise<void>>());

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
  const requestEnds = getRequestEnds();
  const previousRequestEnd = requestEnds.get(record) ?? Promise.resolve();
  const request = previousRequestEnd.then(() => {
    throwIfAborted(signal);
    return rejectIfAborted(signal, send());
  });
  // Never rejects, so that the next change is sent even if this request fails.
  const requestEnd = request
    .catch(() => undefined)
    .then(() => {
      if (requestEnds.get(record) === requestEnd) requestEnds.delete(record);
    });
  requestEnds.set(record, requestEnd);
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
    const matches = [...getRequestEnds()].filter(([record]) => record.startsWith(prefix));
    if (matches.length === 0) return;
    // Check again afterwards, because the user may make further changes in the meantime.
    await rejectIfAborted(signal, Promise.all(matches.map(([, requestEnd]) => requestEnd)));
  }
}
