import { getSessionGeneration } from './sessionGeneration';
import { startSessionWork } from './sessionWork';

const lines = new Map<string, Promise<unknown>>();

/**
 * Sends the changes of one record one after the other, so that the user's last choice is also the
 * last one that the server hears. What still waits when the session ends is not sent.
 */
export function inTurn<Answer>(record: string, send: () => Promise<Answer>): Promise<Answer> {
  const { during } = startSessionWork();
  // What still hangs when its user signs out must not hold up the next one.
  const line = `${getSessionGeneration()} ${record}`;
  const sending = (lines.get(line) ?? Promise.resolve()).then(async () => {
    await during(undefined);
    return during(send());
  });
  const settled = sending
    .catch(() => undefined)
    .then(() => {
      if (lines.get(line) === settled) lines.delete(line);
    });
  lines.set(line, settled);
  return sending;
}
