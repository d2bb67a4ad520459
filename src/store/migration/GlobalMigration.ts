import { logger } from '@/core/diagnostics';
import { EVENTS, listenToEvent } from '@/core/events';
import { getCidByChatId, getContacts } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID } from '@/model';
import { isConnected, subscribeNetwork } from '@/platform/network';
import { isDatabaseInitialized } from '../db/connection';
import { MessageRepository } from '../messages/MessageRepository';
import { SyncService } from '../sync/SyncService';
import { getUploadableMessages } from '../sync/UploadBacklog';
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

const BATCH_INTERVAL_MS = 500;
/** Delay after a failed batch, because the server may be unreachable for a while. */
const RETRY_DELAY_MS = 30_000;
/** After this many consecutive failures, another chat is uploaded first. */
const MAX_FAILURES = 3;

interface GlobalMigrationSnapshot {
  state: MigrationState;
  isOnline: boolean;
}

/**
 * Uploads the whole chat history of this device once, one chat after another, in batches. The
 * progress is stored in `migrationState.ts`, so that the upload continues after a restart.
 */
export class GlobalMigration {
  private snapshot: GlobalMigrationSnapshot = { state: getMigrationState(), isOnline: true };
  private readonly listeners = new Set<() => void>();
  /**
   * Whether the upload was started and not stopped. The stored status tells whether a started
   * upload is paused.
   */
  private isStarted = false;
  private isUploading = false;
  private failureCount = 0;
  private batchTimer: ReturnType<typeof setInterval> | undefined;
  private retryTimer: ReturnType<typeof setTimeout> | undefined;

  readonly getSnapshot = (): GlobalMigrationSnapshot => this.snapshot;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
    };
  };

  /**
   * Pauses the upload when the device goes offline, and resumes it when the device is online again.
   * Returns a function that stops the upload.
   */
  attach(): () => void {
    this.stop();
    const stopListening = [
      subscribeNetwork((isOnline) => this.setOnline(isOnline)),
      listenToEvent(EVENTS.LOGOUT, () => this.stop()),
    ];
    void isConnected().then((isOnline) => this.setOnline(isOnline));
    return () => {
      stopListening.forEach((stop) => stop());
      this.stop();
    };
  }

  readonly startMigration = (): void => {
    const chatIds = getContacts()
      .map(({ id }) => id)
      .filter((id) => id !== OFFICIAL_ASSISTANT_ID);
    if (chatIds.length === 0) {
      logger.log('No chats to migrate');
      return;
    }
    this.isStarted = true;
    initMigration(chatIds);
    this.setOnline(this.snapshot.isOnline);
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

  /**
   * Stops the upload, and changes its stored status from "running" to "paused", because the sync
   * service uploads nothing while the status is "running".
   */
  private stop(): void {
    this.isStarted = false;
    this.failureCount = 0;
    this.cancelRetry();
    if (getMigrationState().status === 'running') pauseMigration();
    this.refreshState();
  }

  private setOnline(isOnline: boolean): void {
    if (!isOnline && getMigrationState().status === 'running') pauseMigration();
    if (isOnline && this.isStarted && !this.retryTimer) resumeMigration();
    this.publish({ isOnline, state: getMigrationState() });
  }

  /**
   * Updates the snapshot for the screen, and starts or stops the timer for the next batch
   * accordingly.
   */
  private publish(changes: Partial<GlobalMigrationSnapshot>): void {
    this.snapshot = { ...this.snapshot, ...changes };
    const { state, isOnline } = this.snapshot;
    clearInterval(this.batchTimer);
    if (this.isStarted && isOnline && state.status === 'running') {
      this.batchTimer = setInterval(() => void this.uploadNextBatch(), BATCH_INTERVAL_MS);
    }
    this.listeners.forEach((listener) => listener());
  }

  private async uploadNextBatch(): Promise<void> {
    const { status, currentChatId: chatId } = getMigrationState();
    if (this.isUploading || status !== 'running' || !chatId) return;
    // Wait until the messages of earlier app versions are copied into the database.
    if (!isDatabaseInitialized() || !isChatMigrated(chatId)) return;
    this.isUploading = true;
    try {
      await this.uploadBatch(chatId);
    } catch (error) {
      logger.error(`[Migration] Sync failed for chat ${chatId}:`, error);
      if (getMigrationState().currentChatId === chatId) this.retryLater();
    } finally {
      this.isUploading = false;
    }
  }

  /** Uploads one batch of the chat, or moves to the next chat if nothing is left to upload. */
  private async uploadBatch(chatId: string): Promise<void> {
    const hasConversation = getCidByChatId(chatId) !== undefined;
    const uploadable = hasConversation ? await getUploadableMessages(chatId, 1) : [];
    const result = uploadable.length > 0 ? await SyncService.syncPendingMessages(chatId) : null;
    const pendingCount = await MessageRepository.getPendingCount(chatId);
    const { currentChatId, currentOffset } = getMigrationState();
    if (currentChatId !== chatId) return;

    if (result?.hasError) {
      this.retryLater();
      return;
    }
    this.failureCount = 0;
    if (result) {
      const offset = currentOffset + result.syncedCount;
      updateCurrentProgress(offset, offset + pendingCount);
    } else {
      moveToNextChat();
    }
    this.refreshState();
  }

  /**
   * Pauses the upload for `RETRY_DELAY_MS`. In the meantime, the sync service can upload new
   * messages.
   */
  private retryLater(): void {
    this.failureCount += 1;
    if (this.failureCount >= MAX_FAILURES) {
      this.failureCount = 0;
      postponeCurrentChat();
    }
    this.cancelRetry();
    this.retryTimer = setTimeout(() => {
      this.cancelRetry();
      this.resume();
    }, RETRY_DELAY_MS);
    this.pause();
  }

  private cancelRetry(): void {
    clearTimeout(this.retryTimer);
    this.retryTimer = undefined;
  }
}

export const globalMigration = new GlobalMigration();
