import type { TransactionalDatabase } from '@/platform/database';
import { isWeb } from '@/platform/device';
import { getDatabase } from './connection';
import { closeConnection, connectToDatabase } from './databaseFile';

const runningWork = new Set<Promise<void>>();

/**
 * Runs a long operation on a connection of its own, so that it does not block other statements.
 * Browsers allow only one connection, so the operation uses the shared connection there.
 */
export async function withSeparateConnection(
  work: (database: TransactionalDatabase) => Promise<void>,
): Promise<void> {
  // Phones do not use this connection, but must wait here if the database is being replaced.
  const sharedDatabase = await getDatabase();
  if (isWeb) {
    await work(sharedDatabase);
    return;
  }
  const newWork = runOnNewConnection(work);
  runningWork.add(newWork);
  try {
    await newWork;
  } finally {
    runningWork.delete(newWork);
  }
}

/**
 * Resolves when all work on separate connections has ended. Never rejects. Call this before the
 * file is deleted, because the work still reads it. No new work begins during the deletion, because
 * `getDatabase` waits for the new file.
 */
export async function waitForSeparateConnections(): Promise<void> {
  await Promise.allSettled(runningWork);
}

async function runOnNewConnection(
  work: (database: TransactionalDatabase) => Promise<void>,
): Promise<void> {
  const database = await connectToDatabase();
  try {
    // If another connection is writing, wait for up to five seconds. By default, SQLite would not
    // wait, and the write would fail.
    await database.execute('PRAGMA busy_timeout = 5000;');
    await work(database);
  } finally {
    await closeConnection(database);
  }
}
