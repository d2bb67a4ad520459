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
  /** Whether the last call of `open` has failed even after its retries. */
  private hasUsedRetries = false;

  /**
   * `signal` is aborted when the session ends. `damage` is the error that has shown that the
   * database file is corrupt, or null. After such an error, `open` first replaces the file.
   */
  constructor(
    private readonly signal: AbortSignal,
    private damage: DatabaseError | null,
  ) {}

  /**
   * Opens the database. Tries up to three times. If all attempts fail, later calls try only once,
   * until the database has opened.
   */
  async open(): Promise<TransactionalDatabase> {
    const maxAttempts = this.hasUsedRetries ? 1 : MAX_ATTEMPTS;
    for (let attempt = 1; ; attempt += 1) {
      try {
        const database = await this.openOnce();
        this.hasUsedRetries = false;
        return database;
      } catch (error) {
        if (this.signal.aborted || error instanceof DatabaseInOtherTabError) throw error;
        logger.warning(
          `[useDatabaseInit] Database initialization failed (attempt ${attempt}/${maxAttempts}):`,
          error,
        );
        // Another attempt cannot help if a newer version of the app has changed the schema.
        if (error instanceof NewerSchemaError) throw error;
        if (attempt === maxAttempts) {
          this.hasUsedRetries = true;
          reportOpeningFailure(error);
          throw error;
        }
      }
      await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS));
      throwIfAborted(this.signal);
    }
  }

  /** Opens the user's database, updates its schema, and restores unsent messages. */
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
