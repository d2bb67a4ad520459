import { endSessionInThisTab, getToken } from '@/core/api/tokens';
import { logger, reportError } from '@/core/diagnostics';
import { appEvents, EVENTS, listenToEvent } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { flushPendingWrites, isOpenInAnotherTabAtom, store } from '@/core/state';
import { DatabaseError, type Database } from '@/platform/database';
import { toast } from '@/platform/toast';
import {
  isMigrated,
  migrateFromKVStore,
  resetMigrationFlag,
  type KVMigrationProgress,
} from '../migration/kvMigration';
import { SyncService } from '../sync/SyncService';
import { recordDatabaseOwner, restoreUnsentMessages } from '../sync/unsentMessages';
import {
  closeDatabase,
  getDatabase,
  isDatabaseInitialized,
  markDatabaseInitialized,
  withSeparateConnection,
} from './connection';
import { readDatabaseOwner, restoreOwnerFromDatabase, writeOwnerToDatabase } from './databaseOwner';
import { DEBUG_DB_LOGS } from './debugLogs';
import { assertIntegrity } from './integrity';
import { migrateSchema, NewerSchemaError } from './migrateSchema';
import { resetDatabase_INTERNAL } from './resetDatabase';
import { runWhenHidden } from './runWhenHidden';
import { startCheckpoints } from './startCheckpoints';
import { acquireTabLock, DatabaseInOtherTabError, onTabLockLost } from './tabLock';

export interface DatabaseStatus {
  isInitialized: boolean;
  /** Whether the chats of earlier app versions are being copied into the database. */
  isMigrating: boolean;
  migrationProgress: KVMigrationProgress | null;
  /** Why the last attempt to open the database has failed. */
  error: Error | null;
  /**
   * Whether another browser tab has the message database open. This tab then stops all work on
   * chats, until the user moves them here (`takeOverDatabase`).
   */
  isOpenElsewhere: boolean;
}

const INITIAL_STATUS: DatabaseStatus = {
  isInitialized: false,
  isMigrating: false,
  migrationProgress: null,
  error: null,
  isOpenElsewhere: false,
};

const MAX_ATTEMPTS = 3;
const RETRY_DELAY_MS = 1000;

/**
 * How an attempt to prepare the database has ended. "finished" means that the database is ready, or
 * that a retry would fail, too.
 */
type AttemptOutcome = 'finished' | 'retry';

/**
 * Prepares the message database for the signed-in user: opens it, replaces the file if it is
 * damaged or belongs to another user, updates the schema, and restores unsent messages. Then starts
 * the sync service.
 */
export class DatabaseInitializer {
  private status = INITIAL_STATUS;
  private readonly listeners = new Set<() => void>();
  /** Aborted when the session ends, to stop the work of that session. */
  private session = new AbortController();
  private isInitializing = false;
  private isCopyStarted = false;
  private failedAttempts = 0;
  /**
   * Damage that was found while the database was in use. The next attempt to initialize the
   * database replaces the file before opening it.
   */
  private damage: DatabaseError | null = null;
  /** Stops the integrity check and the checkpoints of the open file. */
  private stopMaintenance = () => {};

  readonly getStatus = (): DatabaseStatus => this.status;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
    };
  };

  /**
   * Initializes the database immediately if possible. Otherwise, waits for the sign-in or until the
   * contacts are loaded. Returns a function that stops all work.
   */
  readonly start = (): (() => void) => {
    const stopListening = [
      listenToEvent(EVENTS.CONTACTS_INITIALIZED, () => void this.initialize()),
      listenToEvent(EVENTS.DATABASE_REINIT, () => void this.initialize()),
      listenToEvent(EVENTS.LOGOUT, () => this.reset()),
      onTabLockLost(() => this.handOverToOtherTab()),
    ];
    if (getToken()) {
      // If chats of earlier app versions must still be copied, wait for the contacts, which come
      // from the server.
      if (isMigrated()) void this.initialize();
      // Take the lock of the chats now, so that a second browser tab stops before it changes
      // anything.
      else acquireTabLock().catch(() => this.handOverToOtherTab());
    }
    return () => {
      stopListening.forEach((stop) => stop());
      this.stopMaintenance();
      SyncService.stop();
    };
  };

  private async initialize(): Promise<void> {
    const { isInitialized, isOpenElsewhere } = this.status;
    const isReady = isInitialized && isDatabaseInitialized();
    if (this.isInitializing || isOpenElsewhere || isReady) return;
    this.isInitializing = true;
    const { signal } = this.session;
    try {
      while (!signal.aborted) {
        const outcome = await this.attempt(signal);
        if (outcome === 'finished') break;
        await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS));
      }
    } finally {
      // After an abort, do not change the flag: `reset` has cleared it, and the next session may
      // have set it again.
      if (!signal.aborted) this.isInitializing = false;
    }
  }

  private async attempt(signal: AbortSignal): Promise<AttemptOutcome> {
    let database: Database;
    try {
      if (this.damage) await replaceDamagedFile(this.damage);
      this.damage = null;
      database = await getDatabaseOfUser(signal);
      await migrateSchema(database);
      await restoreUnsentMessages();
      if (signal.aborted) return 'finished';
      markDatabaseInitialized();
    } catch (error) {
      return signal.aborted ? 'finished' : this.handleFailure(error);
    }
    if (DEBUG_DB_LOGS) logger.log('[useDatabaseInit] Database ready');
    this.failedAttempts = 0;
    this.changeStatus({ isInitialized: true, error: null, isOpenElsewhere: false });
    SyncService.start();
    const userId = getUserId();
    if (userId) void writeOwnerToDatabase(database, userId);
    void this.copyLegacyChats(signal);
    this.startMaintenance(database, signal);
    return 'finished';
  }

  private startMaintenance(database: Database, signal: AbortSignal): void {
    this.stopMaintenance();
    const cancelCheck = runWhenHidden(() => void this.checkIntegrity(signal));
    const stopCheckpoints = startCheckpoints(database);
    this.stopMaintenance = () => {
      cancelCheck();
      stopCheckpoints();
    };
  }

  /**
   * Checks the whole file while the app is in the background, which takes seconds for many
   * messages. If the file is damaged, replaces it. Never rejects.
   */
  private async checkIntegrity(signal: AbortSignal): Promise<void> {
    try {
      await withSeparateConnection((database) => assertIntegrity(database, 'integrity_check'));
    } catch (error) {
      if (signal.aborted || !isDamageError(error)) return;
      SyncService.stop();
      this.reset();
      this.damage = error;
      await this.initialize();
    }
  }

  private handleFailure(error: unknown): AttemptOutcome {
    if (error instanceof DatabaseInOtherTabError) {
      this.handOverToOtherTab();
      return 'finished';
    }
    const retryCount = this.failedAttempts + 1;
    logger.warning(
      `[useDatabaseInit] Database initialization failed (attempt ${retryCount}/${MAX_ATTEMPTS}):`,
      error,
    );
    if (error instanceof NewerSchemaError) {
      toast.error(i18n.t('聊天记录来自更新版本的应用，请先更新应用'), { id: 'newer-database' });
    } else if (retryCount < MAX_ATTEMPTS) {
      this.failedAttempts = retryCount;
      return 'retry';
    } else {
      reportError(error, { module: 'useDatabaseInit', operation: 'initDatabase', retryCount });
      logger.error('[useDatabaseInit] Max retry count reached, giving up');
    }
    this.changeStatus({
      isInitialized: false,
      isMigrating: false,
      error: error instanceof Error ? error : new Error('Unknown error'),
    });
    return 'finished';
  }

  /** Copies the chats of earlier app versions into the database, once per session. Never rejects. */
  private async copyLegacyChats(signal: AbortSignal): Promise<void> {
    if (this.isCopyStarted) return;
    if (isMigrated()) {
      appEvents.emit(EVENTS.KV_MIGRATION_COMPLETED);
      return;
    }
    this.isCopyStarted = true;
    this.changeStatus({ isMigrating: true });
    try {
      await migrateFromKVStore((migrationProgress) => {
        if (signal.aborted) return;
        const isMigrating = migrationProgress.status === 'running';
        this.changeStatus({ migrationProgress, isMigrating });
      });
      if (!signal.aborted) appEvents.emit(EVENTS.KV_MIGRATION_COMPLETED);
    } catch (error) {
      logger.error('[useDatabaseInit] KV migration failed:', error);
    } finally {
      if (!signal.aborted) this.changeStatus({ isMigrating: false });
    }
  }

  /**
   * Ends the database work of the session. Does not delete the database, because the sign-out does
   * that itself.
   */
  private reset(): void {
    this.stopMaintenance();
    this.session.abort();
    this.session = new AbortController();
    this.isInitializing = false;
    this.isCopyStarted = false;
    this.failedAttempts = 0;
    this.damage = null;
    this.changeStatus(INITIAL_STATUS);
  }

  /**
   * Ends all work in this tab. Called when the user moves the chats to another tab, which also
   * takes over the session.
   */
  private handOverToOtherTab(): void {
    if (this.status.isOpenElsewhere) return;
    // Store pending changes first, because `endSessionInThisTab` blocks all later writes of this
    // tab.
    flushPendingWrites();
    endSessionInThisTab();
    SyncService.stop();
    void closeDatabase();
    this.reset();
    this.changeStatus({ isOpenElsewhere: true });
    store.set(isOpenInAnotherTabAtom, true);
  }

  private changeStatus(changes: Partial<DatabaseStatus>): void {
    this.status = { ...this.status, ...changes };
    this.listeners.forEach((listener) => listener());
  }
}

/**
 * Opens the database of the signed-in user. If the database belongs to another user, replaces it.
 * This happens if a browser crashes soon after a sign-in and restarts with the previous user's id.
 */
async function getDatabaseOfUser(signal: AbortSignal): Promise<Database> {
  const userId = getUserId();
  const [database, recordedOwner] = await Promise.all([
    getIntactDatabase(signal),
    readDatabaseOwner(),
  ]);
  const owner = recordedOwner ?? (await restoreOwnerFromDatabase(database));
  if (!userId || owner === userId || signal.aborted) return database;
  if (owner) {
    resetMigrationFlag();
    await resetDatabase_INTERNAL();
    const remainingOwner = await readDatabaseOwner();
    if (remainingOwner) throw new Error("Another user's messages are still there");
  }
  await recordDatabaseOwner();
  return getDatabase();
}

/** Opens the database, and replaces the file if SQLite reports damage. Rejects on other failures. */
async function getIntactDatabase(signal: AbortSignal): Promise<Database> {
  try {
    return await getDatabase();
  } catch (error) {
    if (!isDamageError(error) || signal.aborted) throw error;
    await replaceDamagedFile(error);
    return getDatabase();
  }
}

const isDamageError = (error: unknown): error is DatabaseError =>
  error instanceof DatabaseError && error.failure === 'damaged';

async function replaceDamagedFile({ message }: DatabaseError): Promise<void> {
  logger.error('[useDatabaseInit] Database integrity check failed, resetting database');
  reportError(new Error('SQLite integrity_check failed'), {
    module: 'useDatabaseInit',
    operation: 'integrityCheck',
    detail: message,
  });
  // The new file lacks the chats of earlier app versions, so let the migration copy them again.
  resetMigrationFlag();
  // If the file cannot be replaced, continue with the old one, which may still work.
  await resetDatabase_INTERNAL();
}
