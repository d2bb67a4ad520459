import { logger } from '@/core/diagnostics';
import { EVENTS, listen } from '@/core/events';
import { getCidByChatId, getContacts } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID } from '@/model';
import { isConnected, subscribeNetwork } from '@/platform/network';
import { isDatabaseInitialized } from '../db/connection';
import { MessageRepository } from '../messages/MessageRepository';
import { getUploadableMessages } from '../sync/Backlog';
import { SyncService } from '../sync/SyncService';
import { isChatMigrated } from './kvMigration';
import {
  getMigrationState,
  initMigration,
  moveToNextChat,
  pauseMigration,
  postponeCurrentChat,
  resumeMigration,
  updateCurrentProgress,
  type MigrationState,
} from './migrationState';

const STEP_INTERVAL = 500;
/** After a failed batch, so that an outage is waited for. */
const REST = 30_000;
/** Failures in a row after which another chat has its turn. */
const MAX_FAILURES = 3;

interface GlobalMigrationSnapshot {
  state: MigrationState;
  isOnline: boolean;
}

/** Uploads the device's whole chat history once, a batch at a time, chat after chat. */
export class GlobalMigration {
  private snapshot: GlobalMigrationSnapshot = { state: getMigrationState(), isOnline: true };
  private readonly listeners = new Set<() => void>();
  private isStarted = false;
  private isUploading = false;
  private failures = 0;
  private stepTimer: ReturnType<typeof setInterval> | undefined;
  private restTimer: ReturnType<typeof setTimeout> | undefined;

  readonly getSnapshot = (): GlobalMigrationSnapshot => this.snapshot;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
    };
  };

  /** Works until the returned function is called. */
  attach(): () => void {
    this.stop();
    const stopListening = [
      subscribeNetwork((connected) => this.followNetwork(connected)),
      listen(EVENTS.LOGOUT, () => this.stop()),
    ];
    void isConnected().then((connected) => this.followNetwork(connected));
    return () => {
      stopListening.forEach((stop) => stop());
      this.stop();
    };
  }

  readonly startMigration = (): void => {
    const chatIds = getContacts()
      .map(({ id }) => id)
      .filter((id) => id !== OFFICIAL_ASSISTANT_ID);
    if (!chatIds.length) {
      logger.log('No chats to migrate');
      return;
    }
    this.isStarted = true;
    initMigration(chatIds);
    this.followNetwork(this.snapshot.isOnline);
  };

  readonly pause = (): void => {
    pauseMigration();
    this.refreshState();
  };

  readonly resume = (): void => {
    if (!this.snapshot.isOnline) return;
    resumeMigration();
    this.refreshState();
  };

  readonly refreshState = (): void => this.publish({ state: getMigrationState() });

  /** The sync service stands aside while the state says "running", so that must not outlive us. */
  private stop(): void {
    this.isStarted = false;
    this.failures = 0;
    this.endRest();
    if (getMigrationState().status === 'running') pauseMigration();
    this.refreshState();
  }

  private followNetwork(isOnline: boolean): void {
    if (!isOnline && getMigrationState().status === 'running') pauseMigration();
    if (isOnline && this.isStarted && !this.restTimer) resumeMigration();
    this.publish({ isOnline, state: getMigrationState() });
  }

  private publish(changes: Partial<GlobalMigrationSnapshot>): void {
    this.snapshot = { ...this.snapshot, ...changes };
    const { state, isOnline } = this.snapshot;
    clearInterval(this.stepTimer);
    if (this.isStarted && isOnline && state.status === 'running') {
      this.stepTimer = setInterval(() => void this.step(), STEP_INTERVAL);
    }
    this.listeners.forEach((listener) => listener());
  }

  private async step(): Promise<void> {
    const { status, currentChatId: chatId } = getMigrationState();
    if (this.isUploading || status !== 'running' || !chatId) return;
    // The chat's old history may still be on its way into the database.
    if (!isDatabaseInitialized() || !isChatMigrated(chatId)) return;
    this.isUploading = true;
    try {
      await this.uploadBatch(chatId);
    } catch (error) {
      logger.error(`[Migration] Sync failed for chat ${chatId}:`, error);
      if (getMigrationState().currentChatId === chatId) this.rest();
    } finally {
      this.isUploading = false;
    }
  }

  private async uploadBatch(chatId: string): Promise<void> {
    const canUpload =
      getCidByChatId(chatId) !== undefined && (await getUploadableMessages(chatId, 1)).length > 0;
    const result = canUpload ? await SyncService.syncPendingMessages(chatId) : null;
    const waiting = await MessageRepository.getPendingCount(chatId);
    const { currentChatId, currentOffset } = getMigrationState();
    if (currentChatId !== chatId) return;

    if (result?.hasError) {
      this.rest();
      return;
    }
    this.failures = 0;
    if (result) {
      const offset = currentOffset + result.syncedCount;
      updateCurrentProgress(offset, offset + waiting);
    } else {
      moveToNextChat();
    }
    this.refreshState();
  }

  /** Pausing meanwhile lets the sync service look after all chats. */
  private rest(): void {
    this.failures += 1;
    if (this.failures >= MAX_FAILURES) {
      this.failures = 0;
      postponeCurrentChat();
    }
    this.endRest();
    this.restTimer = setTimeout(() => {
      this.endRest();
      this.resume();
    }, REST);
    this.pause();
  }

  private endRest(): void {
    clearTimeout(this.restTimer);
    this.restTimer = undefined;
  }
}

export const globalMigration = new GlobalMigration();
