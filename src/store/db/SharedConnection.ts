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
  /** Runs tasks that close connections or delete the file, one after another. */
  private readonly enqueueFileTask = createTaskQueue();

  constructor(private readonly openFile: () => Promise<TransactionalDatabase>) {}

  get(): Promise<TransactionalDatabase> {
    return this.connection ?? this.share(this.open());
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
   * Replaces the file with an empty one. Resolves to false if the old file still exists. Rejects if
   * the new file cannot be opened.
   *
   * `deleteFile` must close the connection that it receives before it deletes the file. Calling
   * `get` in `deleteFile` would wait forever.
   */
  async replaceFile(
    deleteFile: (oldConnection: Promise<TransactionalDatabase | null>) => Promise<void>,
  ): Promise<boolean> {
    // Do not `await` before `share`. Otherwise, callers of `get` would open a connection of their
    // own.
    const oldConnection = this.detach();
    this.enqueueFileTask(() => deleteFile(oldConnection)).catch((error: unknown) => {
      logger.error('[DB] Failed to replace the old database:', error);
    });
    // The deletion is already queued, so the file is opened after the deletion has ended or failed.
    const replacement = this.openAndCheckWhetherEmpty();
    // Share the new connection only after the check. Otherwise, other code could create tables
    // first, and the file would not be empty any more.
    void this.share(replacement.then(({ database }) => database));
    const { isEmpty } = await replacement;
    return isEmpty;
  }

  private async openAndCheckWhetherEmpty(): Promise<{
    database: TransactionalDatabase;
    isEmpty: boolean;
  }> {
    const database = await this.open();
    try {
      const firstTable = await database.first('SELECT 1 FROM sqlite_master LIMIT 1');
      return { database, isEmpty: firstTable === null };
    } catch (error) {
      await closeConnection(database);
      throw error;
    }
  }

  /**
   * Opens the file after all queued file tasks have ended, because they may delete the file. File
   * tasks that are queued later wait for this connection.
   */
  private open(): Promise<TransactionalDatabase> {
    return this.enqueueFileTask(() => undefined).then(this.openFile);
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
