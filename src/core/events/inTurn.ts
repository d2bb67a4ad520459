import { createPerSession, getSessionSignal, rejectIfAborted, throwIfAborted } from './signals';

/** The last request for each record. A request that hangs must not delay the next user's. */
const getLines = createPerSession(() => new Map<string, Promise<unknown>>());

/**
 * Sends the changes of one record one after the other, so that the user's last choice is also the
 * last one that the server hears. What still waits when the session ends is not sent.
 */
export function inTurn<Answer>(record: string, send: () => Promise<Answer>): Promise<Answer> {
  const signal = getSessionSignal();
  const lines = getLines();
  const sending = (lines.get(record) ?? Promise.resolve()).then(() => {
    throwIfAborted(signal);
    return rejectIfAborted(signal, send());
  });
  const settled = sending
    .catch(() => undefined)
    .then(() => {
      if (lines.get(record) === settled) lines.delete(record);
    });
  lines.set(record, settled);
  return sending;
}
