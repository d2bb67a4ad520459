import { startSessionWork } from './sessionWork';

const lines = new Map<string, Promise<unknown>>();

/**
 * Sends the changes of one record one after the other, so that the user's last choice is also the
 * last one that the server hears. What still waits when the session ends is not sent.
 */
export function inTurn<Answer>(record: string, send: () => Promise<Answer>): Promise<Answer> {
  const { during } = startSessionWork();
  const sending = (lines.get(record) ?? Promise.resolve()).then(async () => {
    await during(undefined);
    return during(send());
  });
  const settled = sending
    .catch(() => undefined)
    .then(() => {
      if (lines.get(record) === settled) lines.delete(record);
    });
  lines.set(record, settled);
  return sending;
}
