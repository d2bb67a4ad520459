import { logger } from '@/core/diagnostics';
import type { TransactionalDatabase } from '@/platform/database';
import { createTaskQueue } from '@/platform/queue';
import { closeConnection } from './databaseFile';

/**
 * A connection to a database file that all callers share. Opens the file when it is needed, and
 * again after the connection was closed or the file was replaced.
 */
export class SharedConnection {
  /** Null while the database is closed. */
  private connection: Promise<TransactionalDatabase> | null = null;
  /** Runs tasks that close connections or replace the file, one after another. */
  private readonly enqueueFileTask = createTaskQueue();

  constructor(private readonly openFile: () => Promise<TransactionalDatabase>) {}

  get(): Promise<TransactionalDatabase> {
    if (this.connection) return this.connection;
    // Wait for the queued file tasks, because they may delete the file. File tasks that are queued
    // later wait for this connection.
    return this.share(this.enqueueFileTask(() => undefined).then(this.openFile));
  }

  isOpen(): boolean {
    return this.connection !== null;
  }

  /** Closes the connection after its pending statements. The next call of `get` opens a new one. */
  close(): Promise<void> {
    const oldConnection = this.detach();
    return this.enqueueFileTask(async () => {
      const database = await oldConnection;
      if (database) await closeConnection(database);
    });
  }

  /**
   * Deletes the file, and opens a new one. Resolves to false if the old file still exists, for
   * example because `deleteFile` has failed. Rejects if the new file cannot be opened.
   *
   * `deleteFile` must close the connection that it receives before it deletes the file. Calling
   * `get` in `deleteFile` would wait forever.
   */
  async replaceFile(
    deleteFile: (oldConnection: Promise<TransactionalDatabase | null>) => Promise<void>,
  ): Promise<boolean> {
    const oldConnection = this.detach();
    const replacement = this.enqueueFileTask(async () => {
      try {
        await deleteFile(oldConnection);
      } catch (error) {
        logger.error('[DB] Failed to replace the old database:', error);
      }
      return this.openAndCheckWhetherEmpty();
    });
    // Callers of `get` wait for the check. Otherwise, they could create tables first, and the file
    // would not be empty any more.
    void this.share(replacement.then(({ database }) => database));
    const { isEmpty } = await replacement;
    return isEmpty;
  }

  private async openAndCheckWhetherEmpty(): Promise<{
    database: TransactionalDatabase;
    isEmpty: boolean;
  }> {
    const database = await this.openFile();
    try {
      const firstTable = await database.first('SELECT 1 FROM sqlite_master LIMIT 1');
      return { database, isEmpty: firstTable === null };
    } catch (error) {
      await closeConnection(database);
      throw error;
    }
  }

  private share(connection: Promise<TransactionalDatabase>): Promise<TransactionalDatabase> {
    this.connection = connection;
    // Remove a failed connection, so that the next call of `get` opens a new one.
    connection.catch(() => {
      if (this.connection === connection) this.connection = null;
    });
    return connection;
  }

  /**
   * Lets the next call of `get` open a new connection. Resolves to the old connection, or to null if
   * the database is closed.
   */
  private async detach(): Promise<TransactionalDatabase | null> {
    const { connection } = this;
    this.connection = null;
    try {
      return await connection;
    } catch {
      return null;
    }
  }
}
