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
/** Delay after a failed batch, because the server may be unreachable for a while. */
const RETRY_DELAY_MS = 30_000;
/** After this many consecutive failed batches, the upload continues with another chat. */
const MAX_BATCH_FAILURES = 3;

interface HistoryUploadSnapshot {
  state: MigrationState;
  isOnline: boolean;
}

type Timer = ReturnType<typeof setTimeout>;

type UploadPhase =
  /** `startMigration` was not called since the last `stop`. */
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

type BatchState = { kind: 'none' } | { kind: 'scheduled'; timer: Timer } | { kind: 'inFlight' };

type BatchOutcome =
  | { kind: 'uploaded'; syncedCount: number; pendingCount: number }
  | { kind: 'nothingToUpload' }
  | { kind: 'failed' };

/**
 * Uploads the whole chat history of this device once, in batches. The progress is stored, so that
 * the upload continues after a restart.
 *
 * While the stored status is "running", the sync service leaves pending messages to this class. So
 * `updateStatus` must change the status to "paused" while this class uploads nothing. Otherwise,
 * new messages would stay on the device.
 */
export class HistoryUpload {
  private phase: UploadPhase = { kind: 'stopped' };
  private batch: BatchState = { kind: 'none' };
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
    if (this.phase.kind === 'started') this.phase = { kind: 'paused' };
    pauseMigration();
    this.refreshState();
  };

  /**
   * Continues a paused upload as soon as the device is online. Does nothing before `startMigration`
   * is called.
   */
  readonly resume = (): void => {
    if (this.phase.kind !== 'stopped') this.changePhase({ kind: 'started' });
  };

  /**
   * Reads the stored state again, schedules the next batch accordingly, and notifies the listeners.
   */
  readonly refreshState = (): void => {
    this.snapshot = { ...this.snapshot, state: getMigrationState() };
    this.scheduleNextBatch();
    this.listeners.forEach((listener) => listener());
  };

  private stop(): void {
    this.failureCount = 0;
    this.changePhase({ kind: 'stopped' });
  }

  private setOnline(isOnline: boolean): void {
    this.snapshot = { ...this.snapshot, isOnline };
    if (isOnline && this.phase.kind === 'paused') this.phase = { kind: 'started' };
    this.updateStatus();
  }

  private changePhase(phase: UploadPhase): void {
    if (this.phase.kind === 'waitingForRetry') clearTimeout(this.phase.timer);
    this.phase = phase;
    this.updateStatus();
  }

  private canUpload(): boolean {
    return this.phase.kind === 'started' && this.snapshot.isOnline;
  }

  /**
   * Stores the status "running" or "paused", depending on `canUpload`. Call this after each change of
   * the phase, the network or the current chat.
   */
  private updateStatus(): void {
    const isRunning = getMigrationState().status === 'running';
    if (this.canUpload()) resumeMigration();
    else if (isRunning) pauseMigration();
    this.refreshState();
  }

  /** Starts the timer of the next batch, unless the upload is paused or complete. */
  private scheduleNextBatch(): void {
    // While a batch is being uploaded, start no timer. `uploadNextBatch` starts the next timer
    // after the upload.
    if (this.batch.kind === 'inFlight') return;
    if (this.batch.kind === 'scheduled') clearTimeout(this.batch.timer);
    const isRunning = this.canUpload() && this.snapshot.state.status === 'running';
    if (!isRunning) {
      this.batch = { kind: 'none' };
      return;
    }
    const timer = setTimeout(() => void this.uploadNextBatch(), BATCH_DELAY_MS);
    this.batch = { kind: 'scheduled', timer };
  }

  /** Uploads the next batch of the current chat, and schedules the following one. Never rejects. */
  private async uploadNextBatch(): Promise<void> {
    const { currentChatId: chatId } = getMigrationState();
    // Upload the chat only after its messages from earlier app versions were copied into the
    // database. After a damaged database was replaced, these messages must be copied again, even if
    // the upload has already begun.
    const isReady = chatId && isDatabaseInitialized() && isChatMigrated(chatId);
    if (isReady) {
      this.batch = { kind: 'inFlight' };
      const outcome = await uploadHistoryBatch(chatId);
      this.batch = { kind: 'none' };
      // If the user has signed out during the upload, ignore the outcome, because the stored state
      // is deleted.
      if (getMigrationState().currentChatId === chatId) this.handleOutcome(outcome);
    }
    this.scheduleNextBatch();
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
    // `moveToNextChat` can set the status "running" although the upload is paused, so correct the
    // status.
    this.updateStatus();
  }

  /**
   * Pauses the upload for `RETRY_DELAY_MS`. In the meantime, the sync service can upload new
   * messages.
   */
  private retryLater(): void {
    // If `stop` was called while the batch was in flight, do not retry.
    if (this.phase.kind === 'stopped') return;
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
    // A chat without a conversation on the server has nothing to upload.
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
