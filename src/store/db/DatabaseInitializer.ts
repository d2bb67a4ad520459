import { atom } from 'jotai';
import { getToken } from '@/core/api/storedTokens';
import { endSessionInThisBrowserTab } from '@/core/api/tabSession';
import { logger } from '@/core/diagnostics';
import { appEvents, EVENTS, listenToEvent, throwIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { atomStore, flushPendingWrites, isAppOpenInOtherBrowserTabAtom } from '@/core/state';
import { DatabaseError, type TransactionalDatabase } from '@/platform/database';
import { toast } from '@/platform/toast';
import { migrateFromKVStore } from '../migration/keyValueMigration';
import {
  isMigrated as areLegacyChatsCopied,
  type KVMigrationProgress,
} from '../migration/legacyCopyState';
import { SyncService } from '../sync/SyncService';
import {
  acquireChatDatabaseLock,
  DatabaseInOtherTabError,
  onChatDatabaseLockLost,
} from './chatDatabaseLock';
import { closeDatabase, isDatabaseInitialized } from './connection';
import { startDatabaseMaintenance } from './databaseMaintenance';
import { initializeUserDatabase } from './initializeUserDatabase';
import { NewerSchemaError } from './migrateSchema';
import { replaceDamagedDatabase } from './userDatabase';

export type DatabaseState =
  | { kind: 'closed' }
  | { kind: 'opening' }
  /**
   * `migrationProgress` describes the copying of chats from earlier app versions. Null if the
   * copying has not begun or is unnecessary.
   */
  | { kind: 'open'; migrationProgress: KVMigrationProgress | null }
  | { kind: 'failed'; error: Error };

const MAX_ATTEMPTS = 3;

/**
 * Opens the message database when a user is signed in, and runs the services that need the
 * database. Stops them when the user signs out or another browser tab takes over the database.
 */
export class DatabaseInitializer {
  readonly stateAtom = atom<DatabaseState>({ kind: 'closed' });
  /** Aborted by `reset`, to end everything that was started before. */
  private controller = new AbortController();

  /** Returns a function that stops all work. */
  start(): () => void {
    const stopListening = [
      listenToEvent(EVENTS.CONTACTS_INITIALIZED, () => void this.open()),
      listenToEvent(EVENTS.DATABASE_REINIT, () => void this.open()),
      listenToEvent(EVENTS.DATABASE_RETRY, () => this.retryAfterFailure()),
      listenToEvent(EVENTS.LOGOUT, () => this.reset()),
      onChatDatabaseLockLost(() => this.handOverToOtherTab()),
    ];
    if (getToken()) this.openAtAppStart();
    return () => {
      stopListening.forEach((stop) => stop());
      this.reset();
    };
  }

  private openAtAppStart(): void {
    if (areLegacyChatsCopied()) {
      void this.open();
      return;
    }
    // Copying the chats of earlier app versions needs the contacts, so the database opens later.
    // Acquire only the lock now, to stop early if another browser tab uses the database.
    const { signal } = this.controller;
    acquireChatDatabaseLock().catch((error: unknown) => this.handleFailure(error, signal));
  }

  private retryAfterFailure(): void {
    if (this.getState().kind === 'failed') void this.open();
  }

  /**
   * Opens the database and starts its services, unless the database is already open or opening, in
   * this or another browser tab.
   */
  private async open(): Promise<void> {
    const state = this.getState();
    if (state.kind === 'opening' || atomStore.get(isAppOpenInOtherBrowserTabAtom)) return;
    if (state.kind === 'open') {
      if (isDatabaseInitialized()) return;
      // Other code has closed the database, so also stop the services of the old connection.
      this.reset();
    }
    // After an earlier failure, try only once. The app calls `open` again later, for example when
    // the user returns to the app.
    const maxAttempts = state.kind === 'failed' ? 1 : MAX_ATTEMPTS;
    await this.startServicesWhenOpen((signal) => initializeUserDatabase(signal, maxAttempts));
  }

  /** Replaces the database file after the maintenance has found it damaged. */
  private async replaceDamagedFile(damage: DatabaseError): Promise<void> {
    this.reset();
    await this.startServicesWhenOpen(async (signal) => {
      await replaceDamagedDatabase(damage);
      throwIfAborted(signal);
      return initializeUserDatabase(signal, MAX_ATTEMPTS);
    });
  }

  private async startServicesWhenOpen(
    openDatabase: (signal: AbortSignal) => Promise<TransactionalDatabase>,
  ): Promise<void> {
    this.setState({ kind: 'opening' });
    const { signal } = this.controller;
    try {
      const database = await openDatabase(signal);
      if (!signal.aborted) this.startServices(database, signal);
    } catch (error) {
      this.handleFailure(error, signal);
    }
  }

  /** Handles an error of work that was started with `signal`, unless `signal` is aborted. */
  private handleFailure(error: unknown, signal: AbortSignal): void {
    if (signal.aborted) return;
    if (error instanceof DatabaseInOtherTabError) {
      this.handOverToOtherTab();
      return;
    }
    this.setState({
      kind: 'failed',
      error: error instanceof Error ? error : new Error('Unknown error'),
    });
    if (error instanceof NewerSchemaError) {
      toast.error(i18n.t('聊天记录来自更新版本的应用，请先更新应用'), { id: 'newer-database' });
    }
    if (error instanceof DatabaseError && error.failure === 'full') {
      toast.error(i18n.t('存储空间已满，新的更改在重启后可能丢失'), { id: 'storage-full' });
    }
  }

  /** Starts the services that need the open database, and stops them when `signal` is aborted. */
  private startServices(database: TransactionalDatabase, signal: AbortSignal): void {
    this.setState({ kind: 'open', migrationProgress: null });
    SyncService.start();
    const stopMaintenance = startDatabaseMaintenance(
      database,
      (damage) => void this.replaceDamagedFile(damage),
    );
    signal.addEventListener('abort', () => {
      SyncService.stop();
      stopMaintenance();
    });
    void this.copyLegacyChats(signal);
  }

  /**
   * Copies the chats of earlier app versions into the database, and reports when the database has
   * all messages. Never rejects: after a failure, the app tries again at its next start.
   */
  private async copyLegacyChats(signal: AbortSignal): Promise<void> {
    try {
      await migrateFromKVStore((migrationProgress) => {
        if (!signal.aborted) this.setState({ kind: 'open', migrationProgress });
      });
      if (!signal.aborted) appEvents.emit(EVENTS.KV_MIGRATION_COMPLETED);
    } catch (error) {
      logger.error('[DB] KV migration failed:', error);
    }
  }

  /** Ends all work in this tab, because another browser tab uses the chats. */
  private handOverToOtherTab(): void {
    if (atomStore.get(isAppOpenInOtherBrowserTabAtom)) return;
    // Store pending changes first, because `endSessionInThisBrowserTab` blocks all later writes of
    // this tab.
    flushPendingWrites();
    endSessionInThisBrowserTab();
    void closeDatabase();
    this.reset();
    atomStore.set(isAppOpenInOtherBrowserTabAtom, true);
  }

  /** Ends all work on the database, so that the database can be opened again. */
  private reset(): void {
    const endedWork = this.controller;
    this.controller = new AbortController();
    this.setState({ kind: 'closed' });
    endedWork.abort();
  }

  private getState(): DatabaseState {
    return atomStore.get(this.stateAtom);
  }

  private setState(state: DatabaseState): void {
    atomStore.set(this.stateAtom, state);
  }
}
