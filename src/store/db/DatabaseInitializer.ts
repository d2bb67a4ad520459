import { getToken, giveUpSession } from '@/core/api/tokens';
import { logger, reportError } from '@/core/diagnostics';
import { appEvents, EVENTS, listen } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { isOpenElsewhereAtom, store, writeWaiting } from '@/core/state';
import { DatabaseError, type Database } from '@/platform/database';
import { toast } from '@/platform/toast';
import {
  isMigrated,
  migrateFromKVStore,
  resetMigrationFlag,
  type KVMigrationProgress,
} from '../migration/kvMigration';
import { SyncService } from '../sync/SyncService';
import { noteOwner, restoreUnsentMessages } from '../sync/unsentMessages';
import {
  closeDatabase,
  getDatabase,
  isDatabaseInitialized,
  markDatabaseInitialized,
  workBeside,
} from './connection';
import { DEBUG_DB_LOGS } from './debugLogs';
import { assertIntegrity } from './integrity';
import { keepLogShort } from './keepLogShort';
import { migrateSchema, NewerSchemaError } from './migrateSchema';
import { onceHidden } from './onceHidden';
import { nameOwner, readOwner, recallOwner } from './owner';
import { resetDatabase_INTERNAL } from './resetDatabase';
import { onTakenOver, OpenElsewhereError, requireTab } from './tabOwner';

export interface DatabaseStatus {
  isInitialized: boolean;
  /** The chats of earlier versions are being copied into the database. */
  isMigrating: boolean;
  migrationProgress: KVMigrationProgress | null;
  /** What ended the last try to put the database into service. */
  error: Error | null;
  /** Another tab of the browser has the chats, and this one rests. `takeOverDatabase` changes that. */
  isOpenElsewhere: boolean;
}

const IDLE: DatabaseStatus = {
  isInitialized: false,
  isMigrating: false,
  migrationProgress: null,
  error: null,
  isOpenElsewhere: false,
};

const MAX_ATTEMPTS = 3;
const PAUSE = 1000;

/** Puts the message database into service for the signed-in user. */
export class DatabaseInitializer {
  private status = IDLE;
  private readonly listeners = new Set<() => void>();
  /** Work of a session that has ended drops its results. */
  private session = new AbortController();
  private isRunning = false;
  private isCopyStarted = false;
  private failedAttempts = 0;
  /** Why the file has to be made anew before it is opened. */
  private damage: DatabaseError | null = null;
  /** Ends what looks after the open file. */
  private stopCare = () => {};

  readonly getStatus = (): DatabaseStatus => this.status;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
    };
  };

  /** Waits for the user's contacts or a sign-in where it has to, until the returned function is called. */
  readonly start = (): (() => void) => {
    const stopListening = [
      listen(EVENTS.CONTACTS_INITIALIZED, () => void this.initialize()),
      listen(EVENTS.DATABASE_REINIT, () => void this.initialize()),
      listen(EVENTS.LOGOUT, () => this.reset()),
      onTakenOver(() => this.leaveToOtherTab()),
    ];
    if (getToken()) {
      // Nobody waits for the server to read what is on the device. Only the chats of earlier
      // versions, which are found by their contacts, have to.
      if (isMigrated()) void this.initialize();
      // A second tab of a user finds out before it has done anything.
      else requireTab().catch(() => this.leaveToOtherTab());
    }
    return () => {
      stopListening.forEach((stop) => stop());
      this.stopCare();
      SyncService.stop();
    };
  };

  private async initialize(): Promise<void> {
    const { isInitialized, isOpenElsewhere } = this.status;
    if (this.isRunning || isOpenElsewhere || (isDatabaseInitialized() && isInitialized)) return;
    this.isRunning = true;
    const { signal } = this.session;
    while (!signal.aborted && !(await this.attempt(signal))) {
      await new Promise((resolve) => setTimeout(resolve, PAUSE));
    }
    if (!signal.aborted) this.isRunning = false;
  }

  /** Answers false when it is worth trying again. */
  private async attempt(signal: AbortSignal): Promise<boolean> {
    let database: Database;
    try {
      if (this.damage) await replaceDamaged(this.damage);
      this.damage = null;
      database = await getOwnDatabase(signal);
      await migrateSchema(database);
      await restoreUnsentMessages();
      if (signal.aborted) return true;
      markDatabaseInitialized();
    } catch (error) {
      return signal.aborted || this.noteFailure(error);
    }
    if (DEBUG_DB_LOGS) logger.log('[useDatabaseInit] Database ready');
    this.failedAttempts = 0;
    this.change({ isInitialized: true, error: null, isOpenElsewhere: false });
    SyncService.start();
    const userId = getUserId();
    if (userId) void nameOwner(database, userId);
    void this.copyOldChats(signal);
    this.stopCare();
    const callOffCheck = onceHidden(() => void this.checkThoroughly(signal));
    const leaveLog = keepLogShort(database);
    this.stopCare = () => {
      callOffCheck();
      leaveLog();
    };
    return true;
  }

  /** It takes a second or two when there are many messages. */
  private async checkThoroughly(signal: AbortSignal): Promise<void> {
    try {
      await workBeside((database) => assertIntegrity(database, 'integrity_check'));
    } catch (error) {
      if (signal.aborted || !isDamage(error)) return;
      SyncService.stop();
      this.reset();
      this.damage = error;
      await this.initialize();
    }
  }

  /** Answers whether that was the last attempt. */
  private noteFailure(error: unknown): boolean {
    if (error instanceof OpenElsewhereError) {
      this.leaveToOtherTab();
      return true;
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
      return false;
    } else {
      reportError(error, { module: 'useDatabaseInit', operation: 'initDatabase', retryCount });
      logger.error('[useDatabaseInit] Max retry count reached, giving up');
    }
    this.change({
      isInitialized: false,
      isMigrating: false,
      error: error instanceof Error ? error : new Error('Unknown error'),
    });
    return true;
  }

  private async copyOldChats(signal: AbortSignal): Promise<void> {
    if (this.isCopyStarted) return;
    if (isMigrated()) {
      appEvents.emit(EVENTS.KV_MIGRATION_COMPLETED);
      return;
    }
    this.isCopyStarted = true;
    this.change({ isMigrating: true });
    try {
      await migrateFromKVStore((migrationProgress) => {
        if (signal.aborted) return;
        this.change({ migrationProgress, isMigrating: migrationProgress.status === 'running' });
      });
      if (!signal.aborted) appEvents.emit(EVENTS.KV_MIGRATION_COMPLETED);
    } catch (error) {
      logger.error('[useDatabaseInit] KV migration failed:', error);
    }
    if (!signal.aborted) this.change({ isMigrating: false });
  }

  /** The clean-up of the session makes the file anew. */
  private reset(): void {
    this.stopCare();
    this.session.abort();
    this.session = new AbortController();
    this.isRunning = false;
    this.isCopyStarted = false;
    this.failedAttempts = 0;
    this.damage = null;
    this.change(IDLE);
  }

  /** It works on with the session and the chats. This one does nothing until it is loaded anew. */
  private leaveToOtherTab(): void {
    if (this.status.isOpenElsewhere) return;
    // The other tab is about to read it, and nothing can be written any more after the next line.
    writeWaiting();
    giveUpSession();
    SyncService.stop();
    void closeDatabase();
    this.reset();
    this.change({ isOpenElsewhere: true });
    store.set(isOpenElsewhereAtom, true);
  }

  private change(changes: Partial<DatabaseStatus>): void {
    this.status = { ...this.status, ...changes };
    this.listeners.forEach((listener) => listener());
  }
}

/**
 * Opens the database of the signed-in user. A browser that crashed soon after a sign-in may
 * remember another user than the one whose messages it has.
 */
async function getOwnDatabase(signal: AbortSignal): Promise<Database> {
  const userId = getUserId();
  const [database, noted] = await Promise.all([openIntact(signal), readOwner()]);
  const owner = noted ?? (await recallOwner(database));
  if (!userId || owner === userId || signal.aborted) return database;
  if (owner) {
    resetMigrationFlag();
    await resetDatabase_INTERNAL();
    if (await readOwner()) throw new Error("Another user's messages are still there");
  }
  await noteOwner();
  return getDatabase();
}

/** Opens the database, and makes a new one only when SQLite finds the file damaged. */
async function openIntact(signal: AbortSignal): Promise<Database> {
  try {
    return await getDatabase();
  } catch (error) {
    if (!isDamage(error) || signal.aborted) throw error;
    await replaceDamaged(error);
    return getDatabase();
  }
}

const isDamage = (error: unknown): error is DatabaseError =>
  error instanceof DatabaseError && error.failure === 'damaged';

async function replaceDamaged({ message }: DatabaseError): Promise<void> {
  logger.error('[useDatabaseInit] Database integrity check failed, resetting database');
  reportError(new Error('SQLite integrity_check failed'), {
    module: 'useDatabaseInit',
    operation: 'integrityCheck',
    detail: message,
  });
  // The new file gets the chats of earlier versions again.
  resetMigrationFlag();
  // What cannot be replaced may still serve.
  await resetDatabase_INTERNAL();
}
