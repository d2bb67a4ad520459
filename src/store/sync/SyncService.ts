import { reportError } from '@/core/diagnostics';
import { EVENTS, getSessionSignal, listenToEvent } from '@/core/events';
import { getCidByChatId } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type LocalMessage } from '@/model';
import { isConnected, subscribeNetwork } from '@/platform/network';
import { MessageRepository } from '../messages/MessageRepository';
import { getMigrationState } from '../migration/migrationState';
import { ChatUploader, EMPTY_SYNC_RESULT, type SyncResult } from './ChatUploader';
import { replayOfflineQueue } from './replayOfflineQueue';
import { restoreUnsentWrites } from './unsentMessages';
import { uploadMessageNow } from './uploadMessageNow';

export type SyncServiceStatus = 'idle' | 'syncing' | 'error';
export type SyncStatusListener = (status: SyncServiceStatus, chatId?: string) => void;

const DEFAULT_SYNC_CONFIG = {
  /** Max messages of a chat in one request. */
  batchSize: 50,
  /** Interval at which the pending messages of all chats are uploaded, in milliseconds. */
  timerInterval: 30_000,
  /** Delay between the uploads of two chats, in milliseconds. */
  chatSyncInterval: 5_000,
};

/**
 * Whether `HistoryUpload` is uploading. If true, this service must wait, because it would upload
 * the same messages.
 */
function isHistoryUploading(): boolean {
  const { status, currentChatId } = getMigrationState();
  return status === 'running' && Boolean(currentChatId);
}

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/**
 * Uploads pending messages to the server: one batch of each chat every 30 seconds, and single
 * messages on request. Group chats are not included, because they upload their messages while they
 * are open.
 */
export class SyncServiceImpl {
  static readonly OFFICIAL_ASSISTANT_ID = OFFICIAL_ASSISTANT_ID;

  private readonly config: typeof DEFAULT_SYNC_CONFIG;
  private readonly listeners = new Set<SyncStatusListener>();
  private readonly syncingChatIds = new Set<string>();
  private readonly uploader: ChatUploader;
  /** The status of the latest upload. Listeners receive it with the id of the chat. */
  private status: SyncServiceStatus = 'idle';
  /**
   * Cancels the running pass, which uploads one batch of pending messages from each chat. Null if
   * no pass is running. Also null after `stop`, so that a new pass need not wait for the cancelled
   * one.
   */
  private currentPass: AbortController | null = null;
  /** Whether the next pass also retries messages that the server has rejected before. */
  private shouldRetryRejected = false;
  private stopTimerAndListeners: (() => void) | null = null;

  constructor(config: Partial<typeof DEFAULT_SYNC_CONFIG> = {}) {
    this.config = { ...DEFAULT_SYNC_CONFIG, ...config };
    this.uploader = new ChatUploader(this.config.batchSize);
  }

  start(): void {
    if (this.stopTimerAndListeners) return;
    const timer = setInterval(() => void this.syncAllPending(), this.config.timerInterval);
    const retryAll = () => {
      this.shouldRetryRejected = true;
      void this.syncAllPending();
    };
    const stopListening = [
      listenToEvent(EVENTS.LOGOUT, () => this.stop()),
      subscribeNetwork((isOnline) => {
        if (isOnline) retryAll();
      }),
    ];
    this.stopTimerAndListeners = () => {
      clearInterval(timer);
      stopListening.forEach((stop) => stop());
    };
    retryAll();
  }

  /** Stops the service. Starts no new uploads, but an upload in flight continues. */
  stop(): void {
    this.stopTimerAndListeners?.();
    this.stopTimerAndListeners = null;
    this.currentPass?.abort();
    this.currentPass = null;
    this.uploader.reset();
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
   * Uploads one batch of each chat. Does nothing if an earlier call is still running. Never
   * rejects.
   */
  async syncAllPending(): Promise<void> {
    if (this.currentPass) return;
    const pass = new AbortController();
    this.currentPass = pass;
    try {
      await restoreUnsentWrites();
      const isOnline = await isConnected();
      if (isOnline && !pass.signal.aborted) await this.runPass(pass.signal);
    } catch (error) {
      reportError(error, { module: 'SyncService', operation: 'syncAllPending' });
    } finally {
      if (this.currentPass === pass) this.currentPass = null;
    }
  }

  private async runPass(signal: AbortSignal): Promise<void> {
    const includesRejected = this.shouldRetryRejected;
    this.shouldRetryRejected = false;
    await replayOfflineQueue({ includesRejected });
    if (!isHistoryUploading()) await this.uploadEachChat(signal);
  }

  private async uploadEachChat(signal: AbortSignal): Promise<void> {
    const totalCount = await MessageRepository.getPendingCount();
    if (totalCount === 0) return;
    let isFirstChat = true;
    for (const chatId of await MessageRepository.getAllChatIds()) {
      // Skip chats that have no conversation on the server yet. This also skips groups, which
      // upload their messages themselves: `getCidByChatId` returns undefined for them.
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
   * Uploads one batch of a chat. Never rejects: failures are logged and returned. Resolves to an
   * empty result without an upload if the device is offline, or if a batch of the chat is already
   * being uploaded. The messages then stay pending.
   */
  async syncPendingMessages(chatId: string): Promise<SyncResult> {
    if (this.syncingChatIds.has(chatId)) return EMPTY_SYNC_RESULT;
    this.syncingChatIds.add(chatId);
    const signal = getSessionSignal();
    try {
      const isOfficial = chatId === OFFICIAL_ASSISTANT_ID;
      const canSync = isOfficial || (await isConnected());
      if (!canSync) return EMPTY_SYNC_RESULT;
      this.setStatus('syncing', chatId);
      const result = isOfficial
        ? await this.uploader.markOfficialMessagesSynced()
        : await this.uploader.uploadNextBatch(chatId, signal);
      this.setStatus('idle', chatId);
      return result;
    } catch (error) {
      reportError(error, { module: 'SyncService', operation: 'syncPendingMessages', chatId });
      this.setStatus('error', chatId);
      return { ...EMPTY_SYNC_RESULT, hasError: true };
    } finally {
      this.syncingChatIds.delete(chatId);
    }
  }

  /**
   * Uploads a message now. Resolves to true if the message needs no further upload: it is uploaded,
   * was deleted, or is never uploaded. Resolves to false if the message stays pending for the next
   * pass, or if the server has rejected it.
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

export const SyncService = new SyncServiceImpl();
