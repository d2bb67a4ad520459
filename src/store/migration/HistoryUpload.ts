import { logger } from '@/core/diagnostics';
import { EVENTS, listenToEvent } from '@/core/events';
import { getCidByChatId, getContacts } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID } from '@/model';
import { isConnected, subscribeToConnectionChanges } from '@/platform/network';
import { isDatabaseInitialized } from '../db/connection';
import { MessageRepository } from '../messages/MessageRepository';
import { SyncService } from '../sync/SyncService';
import { getUploadableMessages } from '../sync/MessageUploadQueue';
import { isChatMigrated } from './keyValueMigration';
import {
  getMigrationState,
  initMigration,
  moveToNextChat,
  moveUploadingChatToQueueEnd,
  pauseMigration,
  resumeMigration,
  updateCurrentProgress,
  type MigrationState,
} from './historyUploadState';

const BATCH_DELAY_MS = 500;
/** Delay between a failed batch and the next attempt, in case the server is unreachable. */
const RETRY_DELAY_MS = 30_000;
/** After this many consecutive failed batches, the upload continues with another chat. */
const MAX_BATCH_FAILURES = 3;

interface HistoryUploadSnapshot {
  state: MigrationState;
  isOnline: boolean;
}

type Timer = ReturnType<typeof setTimeout>;

type UploadPhase =
  /** `startMigration` has not been called yet, or `stop` was called afterwards. */
  | { kind: 'stopped' }
  /**
   * Uploads one batch after another while the device is online. If the connection is lost, the
   * phase stays `started`, and the upload continues when the device is online again.
   */
  | { kind: 'started' }
  /**
   * `pause` was called, so no batch is uploaded. The upload continues when `resume` is called, or
   * when a lost connection returns.
   */
  | { kind: 'paused' }
  /** A batch has failed. The upload continues when the timer ends. */
  | { kind: 'waitingForRetry'; timer: Timer };

type BatchOutcome =
  | { kind: 'uploaded'; syncedCount: number; pendingCount: number }
  | { kind: 'nothingToUpload' }
  | { kind: 'failed' };

/**
 * Uploads the whole chat history of this device once, in batches. The progress is stored, so that
 * the upload continues after a restart. In the names of methods and of the stored state,
 * "migration" means this upload.
 *
 * While the stored status is "running", the sync service leaves pending messages to this class.
 */
export class HistoryUpload {
  private phase: UploadPhase = { kind: 'stopped' };
  private nextBatchTimer?: Timer;
  private isUploadingBatch = false;
  /** How many batches have failed since the last successful one. */
  private failureCount = 0;
  private snapshot: HistoryUploadSnapshot = { state: getMigrationState(), isOnline: true };
  private readonly listeners = new Set<() => void>();

  readonly getSnapshot = (): HistoryUploadSnapshot => this.snapshot;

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
      subscribeToConnectionChanges((isOnline) => this.setOnline(isOnline)),
      listenToEvent(EVENTS.LOGOUT, () => this.stop()),
    ];
    void isConnected().then((isOnline) => this.setOnline(isOnline));
    return () => {
      stopListening.forEach((stop) => stop());
      this.stop();
    };
  }

  /**
   * Starts the upload of all chats, or continues an unfinished upload, for example after a restart
   * of the app.
   */
  readonly startMigration = (): void => {
    const chatIds = getContacts()
      .map(({ id }) => id)
      .filter((id) => id !== OFFICIAL_ASSISTANT_ID);
    if (chatIds.length === 0) {
      logger.log('No chats to migrate');
      return;
    }
    initMigration(chatIds);
    this.changePhase({ kind: 'started' });
  };

  /**
   * Pauses the upload until `resume` is called or the device is online again. A batch in flight
   * continues.
   */
  readonly pause = (): void => {
    if (this.phase.kind !== 'stopped') this.changePhase({ kind: 'paused' });
  };

  /**
   * Continues a paused upload as soon as the device is online. Does nothing before `startMigration`
   * is called.
   */
  readonly resume = (): void => {
    if (this.phase.kind !== 'stopped') this.changePhase({ kind: 'started' });
  };

  readonly refreshState = (): void => {
    this.snapshot = { ...this.snapshot, state: getMigrationState() };
    this.listeners.forEach((listener) => listener());
  };

  private stop(): void {
    this.failureCount = 0;
    this.changePhase({ kind: 'stopped' });
  }

  private setOnline(isOnline: boolean): void {
    this.snapshot = { ...this.snapshot, isOnline };
    if (isOnline && this.phase.kind === 'paused') this.resume();
    else this.startOrStopUploading();
  }

  private changePhase(phase: UploadPhase): void {
    if (this.phase.kind === 'waitingForRetry') clearTimeout(this.phase.timer);
    this.phase = phase;
    this.startOrStopUploading();
  }

  /**
   * Schedules the next batch if the upload may continue now, and cancels it otherwise. Also stores
   * the status "running" or "paused", because the sync service uploads pending messages only while
   * this upload is not running.
   */
  private startOrStopUploading(): void {
    const canUpload = this.phase.kind === 'started' && this.snapshot.isOnline;
    if (canUpload) resumeMigration();
    else if (getMigrationState().status === 'running') pauseMigration();
    this.refreshState();

    if (this.snapshot.state.status === 'running') {
      this.scheduleNextBatch();
      return;
    }
    clearTimeout(this.nextBatchTimer);
    this.nextBatchTimer = undefined;
  }

  private scheduleNextBatch(): void {
    // `uploadNextBatch` schedules the next batch itself when the current batch ends.
    if (this.isUploadingBatch) return;
    this.nextBatchTimer ??= setTimeout(() => void this.uploadNextBatch(), BATCH_DELAY_MS);
  }

  /** Uploads the next batch of the current chat, and schedules the following one. Never rejects. */
  private async uploadNextBatch(): Promise<void> {
    this.nextBatchTimer = undefined;
    const { currentChatId: chatId } = getMigrationState();
    // Wait until the chat's messages from earlier app versions are in the database. If a damaged
    // database is replaced during the upload, these messages are missing until they are copied
    // again.
    const isReady = chatId && isDatabaseInitialized() && isChatMigrated(chatId);
    if (!isReady) {
      this.scheduleNextBatch();
      return;
    }
    this.isUploadingBatch = true;
    const outcome = await uploadHistoryBatch(chatId);
    this.isUploadingBatch = false;
    // If the user has signed out during the upload, ignore the outcome, because the stored state is
    // deleted.
    if (getMigrationState().currentChatId === chatId) this.handleOutcome(outcome);
    this.startOrStopUploading();
  }

  private handleOutcome(outcome: BatchOutcome): void {
    if (outcome.kind === 'failed') {
      this.retryLater();
      return;
    }
    this.failureCount = 0;
    if (outcome.kind === 'uploaded') {
      const syncedCount = getMigrationState().currentOffset + outcome.syncedCount;
      updateCurrentProgress(syncedCount, syncedCount + outcome.pendingCount);
    } else {
      moveToNextChat();
    }
  }

  /**
   * Pauses the upload for `RETRY_DELAY_MS`. In the meantime, the sync service can upload new
   * messages.
   */
  private retryLater(): void {
    // The upload may have been paused or stopped while the batch was in flight.
    if (this.phase.kind !== 'started') return;
    this.failureCount += 1;
    if (this.failureCount >= MAX_BATCH_FAILURES) {
      this.failureCount = 0;
      moveUploadingChatToQueueEnd();
    }
    const timer = setTimeout(this.resume, RETRY_DELAY_MS);
    this.changePhase({ kind: 'waitingForRetry', timer });
  }
}

/** Uploads one batch of the chat. Never rejects. */
async function uploadHistoryBatch(chatId: string): Promise<BatchOutcome> {
  try {
    // Messages can only be uploaded to a conversation. If the server has none for this chat yet,
    // skip the chat: the sync service uploads the messages later.
    const hasConversation = getCidByChatId(chatId) !== undefined;
    const uploadable = hasConversation ? await getUploadableMessages(chatId, 1) : [];
    if (uploadable.length === 0) return { kind: 'nothingToUpload' };
    const { syncedCount, hasError } = await SyncService.syncPendingMessages(chatId);
    if (hasError) return { kind: 'failed' };
    const pendingCount = await MessageRepository.getPendingCount(chatId);
    return { kind: 'uploaded', syncedCount, pendingCount };
  } catch (error) {
    logger.error(`[Migration] Sync failed for chat ${chatId}:`, error);
    return { kind: 'failed' };
  }
}

export const historyUpload = new HistoryUpload();
