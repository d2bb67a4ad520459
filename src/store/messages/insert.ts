import type { LocalMessage } from '@/model';
import { keepAfterClear } from './keepAfterClear';
import { messageToRow } from './rows';
import { atomically, type Source } from './source';
import { upserts } from './upserts';
import { withRetries } from './withRetries';

/** Stores a message, in place of the one with its id if there is one. */
export const insert = (source: Source, chatId: string, message: LocalMessage): Promise<void> =>
  patiently(
    source,
    { subject: `message ${message.id}`, failed: `Insert failed for message ${message.id}` },
    () => store(source, chatId, [message]),
  );

/** Stores messages like `insert`, either all of them or none. */
export async function insertBatch(
  source: Source,
  chatId: string,
  messages: LocalMessage[],
): Promise<void> {
  if (messages.length === 0) return;
  await patiently(
    source,
    {
      subject: `batch (${messages.length} messages)`,
      failed: `Batch insert failed for ${messages.length} messages`,
    },
    () => store(source, chatId, messages),
  );
}

/** A transaction holds up everything else, so whoever began it tries again as a whole. */
const patiently = (
  source: Source,
  labels: Parameters<typeof withRetries>[0],
  write: () => Promise<void>,
): Promise<void> => (source.transaction ? withRetries(labels, write) : write());

async function store(source: Source, chatId: string, messages: LocalMessage[]): Promise<void> {
  const rows = messages.map((message) => messageToRow(chatId, message));
  const isOwn = rows.some((row) => row.sync_status !== 'synced');
  const [first, ...others] = upserts(rows);
  if (first && !others.length && !isOwn) {
    await source.run(first.text, first.params);
    return;
  }
  // Nothing comes between: another new message would get the same place, and an edit of this one
  // would find nothing to change.
  await atomically(source, async (connection) => {
    const placed = await keepAfterClear(connection, chatId, rows);
    for (const { text, params } of upserts(placed)) await connection.run(text, params);
  });
}
