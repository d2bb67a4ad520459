import { getToken } from '@/core/api/storedTokens';
import { endSessionInThisTab } from '@/core/api/tabSession';
import { logger } from '@/core/diagnostics';
import { appEvents, EVENTS, listenToEvent } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { flushPendingWrites, isOpenInAnotherTabAtom, store } from '@/core/state';
import type { Database, DatabaseError } from '@/platform/database';
import { toast } from '@/platform/toast';
import {
  isMigrated,
  migrateFromKVStore,
  type KVMigrationProgress,
} from '../migration/keyValueMigration';
import { SyncService } from '../sync/SyncService';
import { closeDatabase, isDatabaseInitialized } from './connection';
import { startDatabaseMaintenance } from './databaseMaintenance';
import { storeOwnerIdInDatabase } from './databaseOwner';
import { DatabaseOpener } from './DatabaseOpener';
import { DEBUG_DB_LOGS } from './debugLogs';
import { NewerSchemaError } from './migrateSchema';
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

/**
 * The database work of one session. Each session has its own object, so that work that still runs
 * after a sign-out cannot change the state of the next session.
 */
class DatabaseSession {
  private readonly controller = new AbortController();
  /** Aborted when the session ends. */
  readonly signal = this.controller.signal;
  readonly opener: DatabaseOpener;
  /** "openElsewhere": another browser tab has the message database open. */
  state: 'closed' | 'opening' | 'open' | 'openElsewhere' = 'closed';
  /** Stays true after a failure: the next attempt is made after the next sign-in or start. */
  hasStartedCopying = false;
  /** Stops the integrity check and the checkpoints of the open file. */
  stopMaintenance = () => {};

  /** If `damage` is set, the file is replaced before it is opened. */
  constructor(damage: DatabaseError | null = null) {
    this.opener = new DatabaseOpener(this.signal, damage);
  }

  end(): void {
    this.stopMaintenance();
    this.controller.abort();
  }
}

/**
 * Prepares the message database for the signed-in user: opens it, replaces the file if it is
 * damaged or belongs to another user, updates the schema, and restores unsent messages. Then starts
 * the sync service.
 *
 * Logs and reports call this class `useDatabaseInit`, after the hook that owns it.
 */
export class DatabaseInitializer {
  private session = new DatabaseSession();
  /** Only for the component that uses the hook. This class decides by the state of `session`. */
  private status = INITIAL_STATUS;
  private readonly listeners = new Set<() => void>();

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
      else acquireChatsLock().catch((error: unknown) => this.handleFailure(error));
    }
    return () => {
      stopListening.forEach((stop) => stop());
      this.session.stopMaintenance();
      SyncService.stop();
    };
  };

  /** Opens the database and starts its services, unless that is already done or in progress. */
  private async initialize(): Promise<void> {
    const { session } = this;
    if (session.state === 'opening' || session.state === 'openElsewhere') return;
    // If other code has closed the database since, open it again.
    if (session.state === 'open' && isDatabaseInitialized()) return;
    let database: Database;
    session.state = 'opening';
    try {
      database = await session.opener.open();
    } catch (error) {
      session.state = 'closed';
      if (!session.signal.aborted) this.handleFailure(error);
      return;
    }
    if (session.signal.aborted) return;
    session.state = 'open';
    if (DEBUG_DB_LOGS) logger.log('[useDatabaseInit] Database ready');
    this.changeStatus({ isInitialized: true, error: null });
    this.startServices(session, database);
  }

  /**
   * Records why the database could not be opened. The app tries again when the contacts are loaded
   * or the user signs in.
   */
  private handleFailure(error: unknown): void {
    if (error instanceof DatabaseInOtherTabError) {
      this.handOverToOtherTab();
      return;
    }
    if (error instanceof NewerSchemaError) {
      toast.error(i18n.t('聊天记录来自更新版本的应用，请先更新应用'), { id: 'newer-database' });
    }
    this.changeStatus({
      isInitialized: false,
      isMigrating: false,
      error: error instanceof Error ? error : new Error('Unknown error'),
    });
  }

  /** Starts the services that need an open database. They stop when the session ends. */
  private startServices(session: DatabaseSession, database: Database): void {
    SyncService.start();
    const userId = getUserId();
    if (userId) void storeOwnerIdInDatabase(database, userId);
    void this.copyLegacyChats(session);
    session.stopMaintenance();
    session.stopMaintenance = startDatabaseMaintenance(database, {
      signal: session.signal,
      onDamage: (error) => this.replaceFile(error),
    });
  }

  /** Replaces the file, because damage was found while the database was in use. */
  private replaceFile(damage: DatabaseError): void {
    SyncService.stop();
    this.reset(damage);
    void this.initialize();
  }

  /**
   * Copies the chats of earlier app versions into the database, at most once per session. Emits
   * `KV_MIGRATION_COMPLETED` when the database has all messages. Never rejects.
   */
  private async copyLegacyChats(session: DatabaseSession): Promise<void> {
    if (session.hasStartedCopying) return;
    if (isMigrated()) {
      appEvents.emit(EVENTS.KV_MIGRATION_COMPLETED);
      return;
    }
    session.hasStartedCopying = true;
    const { signal } = session;
    const report = (changes: Partial<DatabaseStatus>) => {
      if (!signal.aborted) this.changeStatus(changes);
    };
    report({ isMigrating: true });
    try {
      await migrateFromKVStore((migrationProgress) =>
        report({ migrationProgress, isMigrating: migrationProgress.status === 'running' }),
      );
      if (!signal.aborted) appEvents.emit(EVENTS.KV_MIGRATION_COMPLETED);
    } catch (error) {
      logger.error('[useDatabaseInit] KV migration failed:', error);
    } finally {
      report({ isMigrating: false });
    }
  }

  /**
   * Ends the database work of the session. Does not delete the database, because the sign-out does
   * that itself. If `damage` is given, the next initialization replaces the file.
   */
  private reset(damage?: DatabaseError): void {
    this.session.end();
    this.session = new DatabaseSession(damage);
    this.changeStatus(INITIAL_STATUS);
  }

  /** Ends all work in this tab, because another browser tab now uses the chats and the session. */
  private handOverToOtherTab(): void {
    if (this.session.state === 'openElsewhere') return;
    // Store pending changes first, because `endSessionInThisTab` blocks all later writes of this
    // tab.
    flushPendingWrites();
    endSessionInThisTab();
    SyncService.stop();
    void closeDatabase();
    this.reset();
    this.session.state = 'openElsewhere';
    this.changeStatus({ isOpenElsewhere: true });
    store.set(isOpenInAnotherTabAtom, true);
  }

  private changeStatus(changes: Partial<DatabaseStatus>): void {
    this.status = { ...this.status, ...changes };
    this.listeners.forEach((listener) => listener());
  }
}
