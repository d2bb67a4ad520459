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
/** After this many consecutive failed batches, the upload continues with another chat. */
const MAX_BATCH_FAILURES = 3;

interface HistoryUploadSnapshot {
  state: MigrationState;
  isOnline: boolean;
}

type BatchOutcome =
  | { kind: 'uploaded'; syncedCount: number; pendingCount: number }
  | { kind: 'nothingToUpload' }
  | { kind: 'failed' };

/**
 * The phase of the upload. Even in the phase "started", the upload pauses while the device is
 * offline or the stored status is "paused".
 */
type UploadPhase =
  /** `startMigration` was not called since the last `stop`. */
  | { kind: 'stopped' }
  | { kind: 'started' }
  /** A batch has failed. The upload continues when the timer ends. */
  | { kind: 'waitingForRetry'; timer: ReturnType<typeof setTimeout> };

/**
 * Uploads the whole chat history of this device once, one chat after another, in batches.
 *
 * `migrationState.ts` stores the progress and the status, so that the upload continues after a
 * restart. While the stored status is "running", the sync service uploads nothing. So the status
 * must be "paused" whenever this class uploads nothing.
 */
export class HistoryUpload {
  private snapshot: HistoryUploadSnapshot = { state: getMigrationState(), isOnline: true };
  private readonly listeners = new Set<() => void>();
  private phase: UploadPhase = { kind: 'stopped' };
  /** Whether a batch is in flight. This can take longer than the interval between two batches. */
  private isUploading = false;
  private failureCount = 0;
  /** The timer that starts the next batch, at regular intervals, while the upload is running. */
  private batchTimer: ReturnType<typeof setInterval> | undefined;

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
    initMigration(chatIds);
    this.changePhase({ kind: 'started' });
  };

  /** Pauses the upload until `resume` is called or the device is online again. */
  readonly pause = (): void => {
    pauseMigration();
    this.refreshState();
  };

  /** Continues a paused upload. Does nothing if the upload was not started, or while offline. */
  readonly resume = (): void => {
    const isStopped = this.phase.kind === 'stopped';
    this.changePhase({ kind: isStopped ? 'stopped' : 'started' });
  };

  /**
   * Reads the stored state again, starts or stops the timer of the batches accordingly, and
   * notifies the listeners. Call this after each change of the stored state.
   */
  readonly refreshState = (): void => {
    const state = getMigrationState();
    this.snapshot = { ...this.snapshot, state };
    clearInterval(this.batchTimer);
    if (this.canUpload() && state.status === 'running') {
      this.batchTimer = setInterval(() => void this.uploadNextBatch(), BATCH_INTERVAL_MS);
    }
    this.listeners.forEach((listener) => listener());
  };

  private stop(): void {
    this.failureCount = 0;
    this.changePhase({ kind: 'stopped' });
  }

  private setOnline(isOnline: boolean): void {
    this.snapshot = { ...this.snapshot, isOnline };
    this.pauseOrResume();
  }

  private changePhase(phase: UploadPhase): void {
    if (this.phase.kind === 'waitingForRetry') clearTimeout(this.phase.timer);
    this.phase = phase;
    this.pauseOrResume();
  }

  private canUpload(): boolean {
    return this.phase.kind === 'started' && this.snapshot.isOnline;
  }

  /** Stores the status "running" or "paused", depending on `canUpload`. */
  private pauseOrResume(): void {
    const isRunning = getMigrationState().status === 'running';
    if (this.canUpload()) resumeMigration();
    else if (isRunning) pauseMigration();
    this.refreshState();
  }

  /** Uploads the next batch of the current chat, unless a batch is in flight. Never rejects. */
  private async uploadNextBatch(): Promise<void> {
    const { status, currentChatId: chatId } = getMigrationState();
    if (this.isUploading || status !== 'running' || !chatId) return;
    // Wait until the messages of earlier app versions are copied into the database.
    if (!isDatabaseInitialized() || !isChatMigrated(chatId)) return;
    this.isUploading = true;
    const outcome = await uploadHistoryBatch(chatId).finally(() => {
      this.isUploading = false;
    });
    // If the user has signed out in the meantime, the stored state is deleted, so ignore the
    // outcome.
    if (getMigrationState().currentChatId === chatId) this.handleOutcome(outcome);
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
      completeCurrentChat();
    }
    this.refreshState();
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
      postponeCurrentChat();
    }
    const timer = setTimeout(this.resume, RETRY_DELAY_MS);
    this.changePhase({ kind: 'waitingForRetry', timer });
  }
}

/** Continues with the next chat. If the upload is paused, keeps it paused. */
function completeCurrentChat(): void {
  const wasPaused = getMigrationState().status === 'paused';
  // `moveToNextChat` sets the status "running" even if the upload was paused, so pause the upload
  // again.
  const { status } = moveToNextChat();
  if (wasPaused && status === 'running') pauseMigration();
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
