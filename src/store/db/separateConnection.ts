import type { TransactionalDatabase } from '@/platform/database';
import { isWeb } from '@/platform/device';
import { getDatabase } from './connection';
import { closeConnection, connectToDatabase } from './databaseFile';

/** Resolves when all work on separate connections has ended. Never rejects. */
let runningWork: Promise<void> = Promise.resolve();

/**
 * Runs a long operation on a connection of its own, so that it does not block other statements.
 * Browsers allow only one connection, so the operation uses the shared connection there.
 */
export async function withSeparateConnection(
  work: (database: TransactionalDatabase) => Promise<void>,
): Promise<void> {
  // On phones, too: while the file is being deleted, this call waits for the new file.
  const sharedDatabase = await getDatabase();
  if (isWeb) {
    await work(sharedDatabase);
    return;
  }
  const newWork = runOnNewConnection(work);
  runningWork = Promise.allSettled([runningWork, newWork]).then(() => undefined);
  await newWork;
}

/** Call this before the file is deleted, because the work on separate connections still reads it. */
export const waitForSeparateConnections = (): Promise<void> => runningWork;

async function runOnNewConnection(
  work: (database: TransactionalDatabase) => Promise<void>,
): Promise<void> {
  const database = await connectToDatabase();
  try {
    // If another connection is writing, wait for up to five seconds.
    await database.execute('PRAGMA busy_timeout = 5000;');
    await work(database);
  } finally {
    await closeConnection(database);
  }
}
