import type { LocalMessage } from '@/model';
import { getDatabase } from '../db/connection';
import { keepAfterClear } from './keepAfterClear';
import { messageToRow } from './rows';
import { upserts } from './upserts';
import { withRetries } from './withRetries';

/** Stores a message, in place of the one with its id if there is one. */
export const insert = (chatId: string, message: LocalMessage): Promise<void> =>
  withRetries(
    { subject: `message ${message.id}`, failed: `Insert failed for message ${message.id}` },
    () => store(chatId, [message]),
  );

/** Stores messages like `insert`, either all of them or none. */
export async function insertBatch(chatId: string, messages: LocalMessage[]): Promise<void> {
  if (messages.length === 0) return;
  await withRetries(
    {
      subject: `batch (${messages.length} messages)`,
      failed: `Batch insert failed for ${messages.length} messages`,
    },
    () => store(chatId, messages),
  );
}

async function store(chatId: string, messages: LocalMessage[]): Promise<void> {
  const database = await getDatabase();
  const rows = messages.map((message) => messageToRow(chatId, message));
  const statements = upserts(await keepAfterClear(database, chatId, rows));
  const [first] = statements;
  if (first && statements.length === 1) {
    await database.run(first.text, first.params);
    return;
  }
  await database.transaction(async (connection) => {
    for (const { text, params } of statements) await connection.run(text, params);
  });
}
