import { reportError } from '@/core/diagnostics';
import { EVENTS, getSessionSignal, listenToEvent } from '@/core/events';
import { getCidByChatId } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type LocalMessage } from '@/model';
import { isConnected, subscribeToConnectionChanges } from '@/platform/network';
import { MessageRepository } from '../messages/MessageRepository';
import { isHistoryUploading } from '../migration/historyUploadState';
import { ChatUploader, NOTHING_UPLOADED, type UploadedBatch } from './ChatUploader';
import { replayOfflineQueue } from './replayOfflineQueue';
import { recordChatUpload } from './storeMessageUploadResults';
import { storeUnsentMessagesInDatabase } from './unsentMessages';
import { uploadMessageNow } from './uploadMessageNow';

export type SyncServiceStatus = 'idle' | 'syncing' | 'error';
export type SyncStatusListener = (status: SyncServiceStatus, chatId?: string) => void;

export interface SyncResult extends UploadedBatch {
  /** Whether the batch could not be uploaded. Its messages stay pending. */
  hasError?: boolean;
}

const DEFAULT_SYNC_CONFIG = {
  /** Max messages of a chat in one request. */
  batchSize: 50,
  /** Interval at which the pending messages of all chats are uploaded, in milliseconds. */
  timerInterval: 30_000,
  /** Delay between the uploads of two chats, in milliseconds. */
  chatSyncInterval: 5_000,
};

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/**
 * The part of the sync service's state that `stop` resets. `stop` replaces this object with a new
 * one, because the next user may sign in while old uploads are still running.
 */
class SyncRun {
  private readonly controller = new AbortController();
  /** Aborted by `stop`. */
  readonly signal = this.controller.signal;
  readonly uploader: ChatUploader;
  isPassRunning = false;
  /** Whether the next pass also retries messages that the server has rejected before. */
  shouldRetryRejected = false;
  /**
   * Stops the timer and the event listeners that start uploads. Undefined until `start` is called.
   */
  stopTriggers?: () => void;

  constructor(batchSize: number) {
    this.uploader = new ChatUploader(batchSize);
  }

  end(): void {
    this.stopTriggers?.();
    this.controller.abort();
  }
}

/**
 * Uploads pending messages to the server: one batch of each chat every 30 seconds, and single
 * messages on request. Group chats are not included, because they upload their messages while they
 * are open.
 */
export class SyncServiceImpl {
  static readonly OFFICIAL_ASSISTANT_ID = OFFICIAL_ASSISTANT_ID;

  private readonly config: typeof DEFAULT_SYNC_CONFIG;
  private readonly listeners = new Set<SyncStatusListener>();
  /** Includes chats whose upload has continued after `stop`. */
  private readonly syncingChatIds = new Set<string>();
  /** The status of the latest upload. All chats share this status. */
  private status: SyncServiceStatus = 'idle';
  private run: SyncRun;

  constructor(config: Partial<typeof DEFAULT_SYNC_CONFIG> = {}) {
    this.config = { ...DEFAULT_SYNC_CONFIG, ...config };
    this.run = new SyncRun(this.config.batchSize);
  }

  /**
   * Uploads pending messages now, then every 30 seconds, and whenever the device is online again.
   */
  start(): void {
    const { run } = this;
    if (run.stopTriggers) return;
    const timer = setInterval(() => void this.syncAllPending(), this.config.timerInterval);
    // Uploads pending messages, including those that the server has rejected before. If an upload
    // is already running, the next upload includes the rejected messages.
    const retryAll = () => {
      run.shouldRetryRejected = true;
      void this.syncAllPending();
    };
    const stopListening = [
      listenToEvent(EVENTS.LOGOUT, () => this.stop()),
      subscribeToConnectionChanges((isOnline) => {
        if (isOnline) retryAll();
      }),
    ];
    run.stopTriggers = () => {
      clearInterval(timer);
      stopListening.forEach((stop) => stop());
    };
    retryAll();
  }

  /** Stops the service. Starts no new uploads, but an upload in flight continues. */
  stop(): void {
    this.run.end();
    this.run = new SyncRun(this.config.batchSize);
  }

  addListener(listener: SyncStatusListener): () => void {
    this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
    };
  }

  getStatus(): SyncServiceStatus {
    return this.status;
  }

  /**
   * Uploads pending messages and other unsent changes now, unless an upload is already running.
   * Never rejects: failures are reported.
   */
  async syncAllPending(): Promise<void> {
    const { run } = this;
    if (run.isPassRunning) return;
    run.isPassRunning = true;
    try {
      await this.runPass(run);
    } catch (error) {
      reportError(error, { module: 'SyncService', operation: 'syncAllPending' });
    } finally {
      run.isPassRunning = false;
    }
  }

  /**
   * Runs the sync once: writes unsent changes to the database, repeats failed requests, and uploads
   * one batch of pending messages from each chat.
   */
  private async runPass(run: SyncRun): Promise<void> {
    await storeUnsentMessagesInDatabase();
    const isOnline = await isConnected();
    if (!isOnline || run.signal.aborted) return;
    const includesRejected = run.shouldRetryRejected;
    run.shouldRetryRejected = false;
    try {
      await replayOfflineQueue({ includesRejected });
    } catch (error) {
      if (includesRejected) run.shouldRetryRejected = true;
      throw error;
    }
    if (!isHistoryUploading()) await this.uploadEachChat(run.signal);
  }

  private async uploadEachChat(signal: AbortSignal): Promise<void> {
    const totalCount = await MessageRepository.getPendingCount();
    if (totalCount === 0) return;
    let isFirstChat = true;
    for (const chatId of await MessageRepository.getAllChatIds()) {
      // `getCidByChatId` returns undefined for chats that the server does not have yet, and for
      // groups. The messages of a group are uploaded while the group is open.
      if (!getCidByChatId(chatId)) continue;
      const pendingCount = await MessageRepository.getPendingCount(chatId);
      if (pendingCount === 0) continue;
      if (!isFirstChat) await wait(this.config.chatSyncInterval);
      isFirstChat = false;
      if (signal.aborted) return;
      await this.syncPendingMessages(chatId);
    }
  }

  /**
   * Uploads one batch of a chat's pending messages. Never rejects: failures are logged and
   * returned. Does nothing if the device is offline, or while another batch of the chat is being
   * uploaded.
   */
  async syncPendingMessages(chatId: string): Promise<SyncResult> {
    if (this.syncingChatIds.has(chatId)) return NOTHING_UPLOADED;
    this.syncingChatIds.add(chatId);
    const { uploader } = this.run;
    // Use the session's signal, which only a sign-out aborts. `stop` must not abort this upload,
    // because the result of a request in flight must still be stored.
    const signal = getSessionSignal();
    try {
      const isOfficial = chatId === OFFICIAL_ASSISTANT_ID;
      const canSync = isOfficial || (await isConnected());
      if (!canSync) return NOTHING_UPLOADED;
      this.setStatus('syncing', chatId);
      const result = isOfficial
        ? await skipUploadOfAppAssistantMessages(this.config.batchSize)
        : await uploader.uploadNextBatch(chatId, signal);
      this.setStatus('idle', chatId);
      return result;
    } catch (error) {
      reportError(error, { module: 'SyncService', operation: 'syncPendingMessages', chatId });
      this.setStatus('error', chatId);
      return { ...NOTHING_UPLOADED, hasError: true };
    } finally {
      this.syncingChatIds.delete(chatId);
    }
  }

  /**
   * Uploads a message now, instead of with the next sync. Resolves to true if the upload has
   * succeeded, or if there is nothing to upload now, for example because the message was deleted or
   * still waits for moderation.
   */
  async syncMessage(chatId: string, message: LocalMessage): Promise<boolean> {
    const outcome = await uploadMessageNow(chatId, message);
    return outcome === 'uploaded' || outcome === 'unnecessary';
  }

  private setStatus(status: SyncServiceStatus, chatId: string): void {
    this.status = status;
    this.listeners.forEach((listener) => listener(status, chatId));
  }
}

/** Messages to the official assistant are never uploaded, so mark them as synced. */
async function skipUploadOfAppAssistantMessages(limit: number): Promise<UploadedBatch> {
  const pending = await MessageRepository.getPendingMessages(OFFICIAL_ASSISTANT_ID, limit);
  if (pending.length === 0) return NOTHING_UPLOADED;
  const syncedAt = Date.now();
  await MessageRepository.batchUpdateSyncStatus(
    pending.map(({ id }) => ({ messageId: id, status: 'synced', syncedAt })),
  );
  await recordChatUpload(OFFICIAL_ASSISTANT_ID);
  return { syncedCount: pending.length, failedCount: 0 };
}

export const SyncService = new SyncServiceImpl();
