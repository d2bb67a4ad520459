import type { LocalMessage } from '@/model';
import type { MessageRow } from '../db/schema';
import { unhideNewMessagesAfterChatClearing } from './unhideNewMessagesAfterChatClearing';
import { runInTransaction, type DatabaseOrTransaction } from './sqlExecutor';
import { buildUpsertStatements, MAX_ROWS_PER_STATEMENT } from './insertStatements';
import { runStatement } from './queries';
import { messageToRow } from './rows';
import { writeWithRetries } from './writeWithRetries';

/** Stores a message. Replaces the stored message with the same id, if any. */
export const insert = (
  db: DatabaseOrTransaction,
  chatId: string,
  message: LocalMessage,
): Promise<void> => storeMessagesWithRetries(db, chatId, [message], `message ${message.id}`);

/** Stores all of the messages, or none if one of them cannot be stored. */
export async function insertBatch(
  db: DatabaseOrTransaction,
  chatId: string,
  messages: LocalMessage[],
): Promise<void> {
  if (messages.length === 0) return;
  await storeMessagesWithRetries(db, chatId, messages, `batch of ${messages.length} messages`);
}

function storeMessagesWithRetries(
  db: DatabaseOrTransaction,
  chatId: string,
  messages: LocalMessage[],
  subject: string,
): Promise<void> {
  // Do not retry a part of a transaction: only the code that started the transaction can repeat it
  // as a whole. Inside a transaction, `db` has no `transaction` method.
  const isInTransaction = !db.transaction;
  if (isInTransaction) return storeMessages(db, chatId, messages);
  return writeWithRetries(subject, () => storeMessages(db, chatId, messages));
}

async function storeMessages(
  db: DatabaseOrTransaction,
  chatId: string,
  messages: LocalMessage[],
): Promise<void> {
  const rows = messages.map((message) => messageToRow(chatId, message));
  const areAllSynced = rows.every((row) => row.sync_status === 'synced');
  const fitsOneStatement = rows.length <= MAX_ROWS_PER_STATEMENT;
  // A single statement can store these messages from the server, so skip the transaction, which is
  // slower.
  if (areAllSynced && fitsOneStatement) {
    await upsertMessageRows(db, rows);
    return;
  }
  // Use a transaction, because new messages are stored in two steps. If another write ran in
  // between, two messages could get the same time, or an edit could be lost.
  await runInTransaction(db, async (connection) => {
    await upsertMessageRows(
      connection,
      await unhideNewMessagesAfterChatClearing(connection, chatId, rows),
    );
  });
}

async function upsertMessageRows(db: DatabaseOrTransaction, rows: MessageRow[]): Promise<void> {
  for (const statement of buildUpsertStatements(rows)) await runStatement(db, statement);
}
