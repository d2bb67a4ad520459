import { endSessionInThisTab, getToken } from '@/core/api/tokens';
import { logger, reportError } from '@/core/diagnostics';
import { appEvents, EVENTS, listenToEvent } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { flushPendingWrites, isOpenInAnotherTabAtom, store } from '@/core/state';
import type { Database, DatabaseError } from '@/platform/database';
import { toast } from '@/platform/toast';
import { isMigrated, migrateFromKVStore, type KVMigrationProgress } from '../migration/kvMigration';
import { SyncService } from '../sync/SyncService';
import { restoreUnsentWrites } from '../sync/unsentMessages';
import { closeDatabase, isDatabaseInitialized, markDatabaseInitialized } from './connection';
import { startDatabaseMaintenance } from './databaseMaintenance';
import { copyOwnerIntoDatabase } from './databaseOwner';
import { DEBUG_DB_LOGS } from './debugLogs';
import { migrateSchema, NewerSchemaError } from './migrateSchema';
import { connectToUserDatabase, replaceDamagedDatabase } from './userDatabase';
import { acquireChatsLock, DatabaseInOtherTabError, onChatsLockLost } from './chatsLock';

export interface DatabaseStatus {
  isInitialized: boolean;
  /** Whether the chats of earlier app versions are being copied into the database. */
  isMigrating: boolean;
  migrationProgress: KVMigrationProgress | null;
  /** Why the last attempt to open the database has failed. */
  error: Error | null;
  /**
   * Whether another browser tab has the message database open. If true, this tab stops all work on
   * the chats, until the user moves the chats to this tab (`moveChatsToThisTab`).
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

/** How an attempt to prepare the database has ended. "ended" means that the session has ended. */
type InitializationOutcome = 'ready' | 'retry' | 'failed' | 'ended';

/**
 * The state of the initialization and the services of the database in one session. Each session has
 * its own object, so that work that still runs after a sign-out cannot change the state of the next
 * session.
 */
class DatabaseSession {
  private readonly controller = new AbortController();
  /** Aborted when the session ends. */
  readonly signal = this.controller.signal;
  isInitializing = false;
  isCopyingStarted = false;
  /**
   * Whether the last initialization has failed even after its retries. If true, the next
   * initialization makes only one attempt.
   */
  hasUsedRetries = false;
  /** Stops the integrity check and the checkpoints of the open file. */
  stopMaintenance = () => {};

  /**
   * `damage` is an error that was found while the database was in use. If it is set, the next
   * attempt replaces the file before opening it.
   */
  constructor(public damage: DatabaseError | null = null) {}

  end(): void {
    this.stopMaintenance();
    this.controller.abort();
  }
}

/**
 * Opens the user's database, updates its schema, and restores unsent messages. If damage was found
 * before, replaces the file first.
 */
async function openDatabase(work: DatabaseSession): Promise<Database> {
  if (work.damage) await replaceDamagedDatabase(work.damage);
  work.damage = null;
  const database = await connectToUserDatabase(work.signal);
  await migrateSchema(database);
  await restoreUnsentWrites();
  return database;
}

/**
 * Prepares the message database for the signed-in user: opens it, replaces the file if it is
 * damaged or belongs to another user, updates the schema, and restores unsent messages. Then starts
 * the sync service.
 *
 * Logs and reports call this class `useDatabaseInit`, after the hook that owns it.
 */
export class DatabaseInitializer {
  private status = INITIAL_STATUS;
  private readonly listeners = new Set<() => void>();
  private work = new DatabaseSession();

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
      onChatsLockLost(() => this.handOverToOtherTab()),
    ];
    if (getToken()) {
      // If chats of earlier app versions must still be copied, wait until the contacts are loaded,
      // because there is one chat for each contact.
      if (isMigrated()) void this.initialize();
      // Take the lock of the chats now. If another browser tab has the lock, this tab must stop
      // before it changes anything.
      else acquireChatsLock().catch(() => this.handOverToOtherTab());
    }
    return () => {
      stopListening.forEach((stop) => stop());
      this.work.stopMaintenance();
      SyncService.stop();
    };
  };

  /** Initializes the database, unless it is ready or is already being initialized. */
  private async initialize(): Promise<void> {
    const { work } = this;
    const { isInitialized, isOpenElsewhere } = this.status;
    // Check both values: `isInitialized` becomes false when damage is found, and
    // `isDatabaseInitialized()` becomes false when the connection is closed.
    const isReady = isInitialized && isDatabaseInitialized();
    if (work.isInitializing || isOpenElsewhere || isReady) return;
    work.isInitializing = true;
    try {
      await this.initializeWithRetries(work);
    } finally {
      work.isInitializing = false;
    }
  }

  /**
   * Tries up to three times to initialize the database. If the last initialization has used all
   * three attempts, tries only once.
   */
  private async initializeWithRetries(work: DatabaseSession): Promise<void> {
    let attemptNumber = work.hasUsedRetries ? MAX_ATTEMPTS : 1;
    let outcome = await this.tryToInitialize(work, attemptNumber);
    while (outcome === 'retry') {
      await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS));
      attemptNumber += 1;
      outcome = await this.tryToInitialize(work, attemptNumber);
    }
  }

  private async tryToInitialize(
    work: DatabaseSession,
    attemptNumber: number,
  ): Promise<InitializationOutcome> {
    const { signal } = work;
    if (signal.aborted) return 'ended';
    let database: Database;
    try {
      database = await openDatabase(work);
      if (signal.aborted) return 'ended';
      markDatabaseInitialized();
    } catch (error) {
      return signal.aborted ? 'ended' : this.handleFailure(work, error, attemptNumber);
    }
    if (DEBUG_DB_LOGS) logger.log('[useDatabaseInit] Database ready');
    work.hasUsedRetries = false;
    this.changeStatus({ isInitialized: true, error: null, isOpenElsewhere: false });
    this.startServices(work, database);
    return 'ready';
  }

  /** Starts the services that need an open database. They stop when the session ends. */
  private startServices(work: DatabaseSession, database: Database): void {
    SyncService.start();
    const userId = getUserId();
    if (userId) void copyOwnerIntoDatabase(database, userId);
    void this.copyLegacyChats(work);
    work.stopMaintenance();
    work.stopMaintenance = startDatabaseMaintenance(database, {
      signal: work.signal,
      onDamage: (error) => this.replaceFile(error),
    });
  }

  /** Replaces the file, because damage was found while the database was in use. */
  private replaceFile(damage: DatabaseError): void {
    SyncService.stop();
    this.reset(damage);
    void this.initialize();
  }

  private handleFailure(
    work: DatabaseSession,
    error: unknown,
    attemptNumber: number,
  ): InitializationOutcome {
    if (error instanceof DatabaseInOtherTabError) {
      this.handOverToOtherTab();
      return 'ended';
    }
    logger.warning(
      `[useDatabaseInit] Database initialization failed (attempt ${attemptNumber}/${MAX_ATTEMPTS}):`,
      error,
    );
    if (error instanceof NewerSchemaError) {
      toast.error(i18n.t('聊天记录来自更新版本的应用，请先更新应用'), { id: 'newer-database' });
    } else if (attemptNumber < MAX_ATTEMPTS) {
      return 'retry';
    } else {
      work.hasUsedRetries = true;
      const retryCount = attemptNumber;
      reportError(error, { module: 'useDatabaseInit', operation: 'initDatabase', retryCount });
      logger.error('[useDatabaseInit] Max retry count reached, giving up');
    }
    this.changeStatus({
      isInitialized: false,
      isMigrating: false,
      error: error instanceof Error ? error : new Error('Unknown error'),
    });
    return 'failed';
  }

  /** Copies the chats of earlier app versions into the database, once per session. Never rejects. */
  private async copyLegacyChats(work: DatabaseSession): Promise<void> {
    if (work.isCopyingStarted) return;
    if (isMigrated()) {
      appEvents.emit(EVENTS.KV_MIGRATION_COMPLETED);
      return;
    }
    work.isCopyingStarted = true;
    const { signal } = work;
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
   * that itself. If `damage` is given, the next initialization replaces the file.
   */
  private reset(damage?: DatabaseError): void {
    this.work.end();
    this.work = new DatabaseSession(damage);
    this.changeStatus(INITIAL_STATUS);
  }

  /** Ends all work in this tab, because another browser tab now uses the chats and the session. */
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
