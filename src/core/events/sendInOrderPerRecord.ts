import { getSessionSignal, memoizeUntilSignOut, rejectIfAborted, throwIfAborted } from './signals';

/**
 * Returns a map from records to promises. Each promise resolves when the record's last request has
 * ended.
 */
const getRequestEnds = memoizeUntilSignOut(() => new Map<string, Promise<void>>());

/**
 * Sends a change to a record, such as the profile, after all earlier changes to the same record.
 * Otherwise, an older change could overwrite a newer one. Rejects if the session ends, and then
 * does not send changes that are still waiting.
 *
 * @param send Must not call this function for the same record, because it would wait for itself.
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
 * Waits for all requests of `sendInOrderPerRecord` for records whose names begin with `prefix`.
 * Call this before fetching these records, or the response could contain old values. Rejects if the
 * user signs out.
 */
export async function waitForChangesInFlight(prefix: string): Promise<void> {
  const signal = getSessionSignal();
  for (;;) {
    const matches = [...getRequestEnds()].filter(([record]) => record.startsWith(prefix));
    if (matches.length === 0) return;
    // After this wait, the loop checks for changes that the user has made in the meantime.
    await rejectIfAborted(signal, Promise.all(matches.map(([, requestEnd]) => requestEnd)));
  }
}
