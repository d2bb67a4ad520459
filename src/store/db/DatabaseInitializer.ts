import { getToken } from '@/core/api/storedTokens';
import { endSessionInThisBrowserTab } from '@/core/api/tabSession';
import { logger } from '@/core/diagnostics';
import { appEvents, EVENTS, listenToEvent } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { atomStore, flushPendingWrites, isAppOpenInOtherBrowserTabAtom } from '@/core/state';
import type { DatabaseError, TransactionalDatabase } from '@/platform/database';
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
import {
  acquireChatDatabaseLock,
  DatabaseInOtherTabError,
  onChatDatabaseLockLost,
} from './chatDatabaseLock';

export interface DatabaseStatus {
  isInitialized: boolean;
  /** Whether the chats of earlier app versions are being copied into the database. */
  isMigrating: boolean;
  migrationProgress: KVMigrationProgress | null;
  /** Why the last attempt to open the database failed. */
  error: Error | null;
  /**
   * Whether another browser tab has the message database open. If true, this tab stops all work on
   * the chats, until the user moves the chats to this tab (`takeDatabaseLockAndReloadPage`).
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
 * The state of the initializer between two calls of `reset`, for example until the user signs out.
 * Each call creates a new session, so work that was started before the call cannot change the new
 * state.
 */
class DatabaseSession {
  private readonly controller = new AbortController();
  /** Aborted by `reset`. */
  readonly signal = this.controller.signal;
  readonly opener: DatabaseOpener;
  state: 'closed' | 'opening' | 'open' = 'closed';
  /**
   * Whether the app has begun to copy the chats of earlier app versions into the database. Stays
   * true after a failure, so that the app tries again only in the next session.
   */
  hasStartedCopying = false;
  /** Stops the background work on the open file, such as the integrity check. */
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
 * Opens the message database for the signed-in user, restores unsent messages, and then starts the
 * sync service. If the file is damaged or belongs to another user, replaces the file.
 *
 * In logs and error reports, this class is called `useDatabaseInit`, like the hook that uses it.
 */
export class DatabaseInitializer {
  private session = new DatabaseSession();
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
   * Opens the database immediately if a user is signed in, or else after the sign-in. If chats of
   * an earlier app version must still be copied into the database, first waits for the contacts.
   * Returns a function that stops all work.
   */
  readonly start = (): (() => void) => {
    const stopListening = [
      listenToEvent(EVENTS.CONTACTS_INITIALIZED, () => void this.initialize()),
      listenToEvent(EVENTS.DATABASE_REINIT, () => void this.initialize()),
      listenToEvent(EVENTS.LOGOUT, () => this.reset()),
      onChatDatabaseLockLost(() => this.handOverToOtherTab()),
    ];
    if (getToken()) {
      // If chats of an earlier app version must still be copied into the database, wait for the
      // contacts, whose ids are needed to find these chats. Otherwise, open the database now.
      if (isMigrated()) void this.initialize();
      // Do not open the database yet, but already acquire its lock. If another browser tab has the
      // lock, `handleFailure` stops all work in this tab.
      else acquireChatDatabaseLock().catch((error: unknown) => this.handleFailure(error));
    }
    return () => {
      stopListening.forEach((stop) => stop());
      this.reset();
    };
  };

  /** Opens the database and starts its services, unless that is already done or in progress. */
  private async initialize(): Promise<void> {
    const { session } = this;
    if (this.status.isOpenElsewhere || session.state === 'opening') return;
    // The state "open" can be outdated, because other code may have closed the database. If so,
    // open the database again.
    if (session.state === 'open' && isDatabaseInitialized()) return;
    let database: TransactionalDatabase;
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
   * Handles a failure to open the database. The app tries again when the contacts are loaded or the
   * user signs in.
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

  /**
   * Starts the services that need an open database. `reset` stops them. Can run again in the same
   * session, if other code has closed the database.
   */
  private startServices(session: DatabaseSession, database: TransactionalDatabase): void {
    SyncService.start();
    const userId = getUserId();
    if (userId) void storeOwnerIdInDatabase(database, userId);
    void this.copyLegacyChats(session);
    session.stopMaintenance();
    session.stopMaintenance = startDatabaseMaintenance(database, (damage) => {
      // Open the database again, which replaces the damaged file.
      this.reset(damage);
      void this.initialize();
    });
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
      // The copying stops by itself when the user signs out or the file is replaced.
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
   * Ends all work on the database, so that the database can be opened again. If `damage` is given,
   * the next opening first replaces the damaged file.
   */
  private reset(damage?: DatabaseError): void {
    SyncService.stop();
    this.session.end();
    this.session = new DatabaseSession(damage);
    this.changeStatus(INITIAL_STATUS);
  }

  /** Ends all work in this tab, because another browser tab uses the chats. */
  private handOverToOtherTab(): void {
    if (this.status.isOpenElsewhere) return;
    // Store pending changes first, because `endSessionInThisBrowserTab` blocks all later writes of
    // this tab.
    flushPendingWrites();
    endSessionInThisBrowserTab();
    void closeDatabase();
    this.reset();
    this.changeStatus({ isOpenElsewhere: true });
    atomStore.set(isAppOpenInOtherBrowserTabAtom, true);
  }

  private changeStatus(changes: Partial<DatabaseStatus>): void {
    this.status = { ...this.status, ...changes };
    this.listeners.forEach((listener) => listener());
  }
}
