import { logger, reportError } from '@/core/diagnostics';
import { throwIfAborted } from '@/core/events';
import type { DatabaseError, TransactionalDatabase } from '@/platform/database';
import { storeUnsentMessagesInDatabase } from '../sync/unsentMessages';
import { DatabaseInOtherTabError } from './chatDatabaseLock';
import { markDatabaseInitialized } from './connection';
import { migrateSchema, NewerSchemaError } from './migrateSchema';
import { connectToUserDatabase, replaceDamagedDatabase } from './userDatabase';

const MAX_ATTEMPTS = 3;
const RETRY_DELAY_MS = 1000;

/**
 * Opens the signed-in user's message database, and prepares it for use. Its log entries begin with
 * `[useDatabaseInit]`, because the hook with this name starts the database.
 */
export class DatabaseOpener {
  /**
   * The number of the next attempt, from 1 to 3. After three failures, it stays 3 until an attempt
   * succeeds. Until then, each call of `open` begins with the last attempt, so it tries only once.
   */
  private attempt = 1;

  /**
   * `signal` is aborted when the session ends. `damage` is the error that has shown that the
   * database file is corrupt, or null. After such an error, `open` first replaces the file.
   */
  constructor(
    private readonly signal: AbortSignal,
    private damage: DatabaseError | null,
  ) {}

  /** Opens the database. Tries up to three times. */
  async open(): Promise<TransactionalDatabase> {
    for (;;) {
      try {
        const database = await this.openOnce();
        this.attempt = 1;
        return database;
      } catch (error) {
        if (this.signal.aborted || error instanceof DatabaseInOtherTabError) throw error;
        logger.warning(
          `[useDatabaseInit] Database initialization failed (attempt ${this.attempt}/${MAX_ATTEMPTS}):`,
          error,
        );
        // Another attempt cannot help if a newer version of the app has changed the schema.
        if (error instanceof NewerSchemaError) throw error;
        if (this.attempt === MAX_ATTEMPTS) {
          reportOpeningFailure(error);
          throw error;
        }
      }
      this.attempt += 1;
      await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS));
      throwIfAborted(this.signal);
    }
  }

  /**
   * Opens the user's database, updates its schema, and restores unsent messages. If the update
   * fails, the shared connection of `connection.ts` stays open for the next attempt.
   */
  private async openOnce(): Promise<TransactionalDatabase> {
    if (this.damage) await replaceDamagedDatabase(this.damage);
    this.damage = null;
    const database = await connectToUserDatabase(this.signal);
    await migrateSchema(database);
    await storeUnsentMessagesInDatabase();
    throwIfAborted(this.signal);
    markDatabaseInitialized();
    return database;
  }
}

function reportOpeningFailure(error: unknown): void {
  reportError(error, {
    module: 'useDatabaseInit',
    operation: 'initDatabase',
    retryCount: MAX_ATTEMPTS,
  });
  logger.error('[useDatabaseInit] Max retry count reached, giving up');
}
