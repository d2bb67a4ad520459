import { reportError } from '@/core/diagnostics';
import { createChildAbortController, EVENTS, getSessionSignal, listenToEvent } from '@/core/events';
import { getCidByChatId } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type LocalMessage } from '@/model';
import { isConnected, subscribeToConnectionChanges } from '@/platform/network';
import { MessageRepository } from '../messages/MessageRepository';
import { isHistoryUploading } from '../migration/historyUploadState';
import {
  PendingMessageUploader,
  type SyncResult,
  type SyncServiceStatus,
  type SyncStatusListener,
} from './PendingMessageUploader';
import { replayOfflineQueue } from './replayOfflineQueue';
import { storeUnsentMessagesInDatabase } from './storeUnsentMessagesInDatabase';
import { uploadMessageNow } from './uploadMessageNow';

const DEFAULT_SYNC_CONFIG = {
  /** Max messages of a chat in one request. */
  batchSize: 50,
  /** Interval between two passes over all chats, in milliseconds. */
  timerInterval: 30_000,
  /** Delay between the uploads of two chats, in milliseconds. */
  chatSyncInterval: 5_000,
};

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/**
 * Uploads pending messages: single messages on request, and all others in passes. Each pass uploads
 * one batch of each chat. Group chats are not included, because they upload their messages while
 * they are open.
 */
export class SyncServiceImpl {
  /** Part of the service's interface, but not used here. */
  static readonly OFFICIAL_ASSISTANT_ID = OFFICIAL_ASSISTANT_ID;

  private readonly config: typeof DEFAULT_SYNC_CONFIG;
  private readonly uploader: PendingMessageUploader;
  /** Stops the timer and the event listeners. Undefined unless the service is started. */
  private stopTriggers?: () => void;
  /** Undefined unless a pass is running. `stop` aborts the pass. */
  private runningPass?: AbortController;
  /** Whether the next pass also retries requests that the server has rejected. */
  private shouldRetryRejected = false;

  constructor(config: Partial<typeof DEFAULT_SYNC_CONFIG> = {}) {
    this.config = { ...DEFAULT_SYNC_CONFIG, ...config };
    this.uploader = new PendingMessageUploader(this.config.batchSize);
  }

  /** Uploads pending messages now, then regularly, and whenever the device is online again. */
  start(): void {
    if (this.stopTriggers) return;
    const timer = setInterval(() => void this.syncAllPending(), this.config.timerInterval);
    const stopListening = [
      listenToEvent(EVENTS.LOGOUT, () => this.stop()),
      subscribeToConnectionChanges((isOnline) => {
        if (isOnline) this.syncAllAndRetryRejected();
      }),
    ];
    this.stopTriggers = () => {
      clearInterval(timer);
      stopListening.forEach((stop) => stop());
    };
    this.syncAllAndRetryRejected();
  }

  /** Stops the automatic uploads. Does not cancel an upload in flight. */
  stop(): void {
    this.stopTriggers?.();
    this.stopTriggers = undefined;
    this.runningPass?.abort();
    // Clear this now, so that `start` can begin a new pass before the aborted pass has ended.
    this.runningPass = undefined;
  }

  private syncAllAndRetryRejected(): void {
    this.shouldRetryRejected = true;
    void this.syncAllPending();
  }

  /**
   * Sends pending deletions to the server, and uploads at most one batch of pending messages per
   * chat. Does nothing if this is already in progress. Never rejects: failures are reported.
   */
  async syncAllPending(): Promise<void> {
    if (this.runningPass) return;
    const pass = createChildAbortController(getSessionSignal());
    this.runningPass = pass;
    try {
      await this.runPass(pass.signal);
    } catch (error) {
      reportError(error, { module: 'SyncService', operation: 'syncAllPending' });
    } finally {
      pass.abort();
      if (this.runningPass === pass) this.runningPass = undefined;
    }
  }

  private async runPass(signal: AbortSignal): Promise<void> {
    await storeUnsentMessagesInDatabase();
    const isOnline = await isConnected();
    if (!isOnline || signal.aborted) return;
    await this.retryQueuedRequests(signal);
    if (!isHistoryUploading()) await this.uploadEachChat(signal);
  }

  private async retryQueuedRequests(signal: AbortSignal): Promise<void> {
    const includesRejected = this.shouldRetryRejected;
    // Reset this before the requests. If the device goes online again in the meantime, the next
    // pass must also retry rejected requests.
    this.shouldRetryRejected = false;
    try {
      await replayOfflineQueue({ includesRejected }, signal);
    } catch (error) {
      if (includesRejected) this.shouldRetryRejected = true;
      throw error;
    }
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
   * Uploads one batch of a chat's pending messages. Never rejects: failures are reported and
   * returned. Does nothing if the device is offline, or while another batch of the chat is being
   * uploaded.
   */
  syncPendingMessages(chatId: string): Promise<SyncResult> {
    return this.uploader.uploadNextBatch(chatId);
  }

  /**
   * Uploads a message now. Also resolves to true if there is nothing to upload, for example while
   * the message waits for moderation.
   */
  async syncMessage(chatId: string, message: LocalMessage): Promise<boolean> {
    const outcome = await uploadMessageNow(chatId, message);
    return outcome === 'uploaded' || outcome === 'unnecessary';
  }

  /** Calls the listener when the upload of a batch begins, ends or fails. */
  addListener(listener: SyncStatusListener): () => void {
    return this.uploader.addListener(listener);
  }

  /** Returns the status of the latest upload of a batch, which can belong to any chat. */
  getStatus(): SyncServiceStatus {
    return this.uploader.getStatus();
  }
}

export const SyncService = new SyncServiceImpl();
