import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { logger, reportError } from '@/core/diagnostics';
import { EVENTS, getSessionSignal, listenToEvent } from '@/core/events';
import { getCidByChatId } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type LocalMessage } from '@/model';
import { isConnected, subscribeNetwork } from '@/platform/network';
import { getConversationId, getSender } from '../chats';
import { MessageRepository } from '../messages/MessageRepository';
import type { SyncStatusUpdate } from '../messages/types';
import { getMigrationState } from '../migration/migrationState';
import { canSyncMessage } from './conversion';
import { storeUploadResults } from './storeUploadResults';
import { replayOfflineQueue } from './replayOfflineQueue';
import { runAfterOtherRequests } from './requestsInFlight';
import { restoreUnsentMessages } from './unsentMessages';
import { UploadBacklog } from './UploadBacklog';
import { uploadMessages } from './uploadMessages';

export type SyncServiceStatus = 'idle' | 'syncing' | 'error';
export type SyncStatusListener = (status: SyncServiceStatus, chatId?: string) => void;

/** The result of uploading one batch. */
export interface SyncResult {
  syncedCount: number;
  /** The number of messages that the server has rejected. */
  failedCount: number;
  /** Whether the batch could not be uploaded. Its messages stay pending. */
  hasError?: boolean;
}

const EMPTY_SYNC_RESULT: SyncResult = { syncedCount: 0, failedCount: 0 };

const DEFAULT_CONFIG = {
  /** Max messages of a chat in one request. */
  batchSize: 50,
  /** Interval at which the pending messages of all chats are uploaded, in milliseconds. */
  timerInterval: 30_000,
  /** Delay between the uploads of two chats, in milliseconds. */
  chatSyncInterval: 5_000,
};

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/**
 * Uploads pending messages to the server: one batch of each chat every 30 seconds, and single
 * messages on request. Group chats are not included, because they upload their messages while they
 * are open.
 */
export class SyncServiceImpl {
  static readonly OFFICIAL_ASSISTANT_ID = OFFICIAL_ASSISTANT_ID;

  private readonly config: typeof DEFAULT_CONFIG;
  private readonly listeners = new Set<SyncStatusListener>();
  private readonly syncingChatIds = new Set<string>();
  private readonly backlogs = new Map<string, UploadBacklog>();
  private status: SyncServiceStatus = 'idle';
  /**
   * Cancels the running pass, which uploads one batch of pending messages from each chat. Null if
   * no pass is running, and also after `stop`, so that the next pass can start.
   */
  private currentPass: AbortController | null = null;
  /** Whether the next pass also retries messages that the server has rejected before. */
  private shouldRetryRefused = false;
  private stopTimerAndListeners: (() => void) | null = null;

  constructor(config: Partial<typeof DEFAULT_CONFIG> = {}) {
    this.config = { ...DEFAULT_CONFIG, ...config };
  }

  start(): void {
    if (this.stopTimerAndListeners) return;
    const timer = setInterval(() => void this.syncAllPending(), this.config.timerInterval);
    const retryAll = () => {
      this.shouldRetryRefused = true;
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
    this.backlogs.clear();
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
   * Uploads one batch of each chat. Does nothing if such uploads are already running. Never
   * rejects.
   */
  async syncAllPending(): Promise<void> {
    if (this.currentPass) return;
    const pass = new AbortController();
    this.currentPass = pass;
    try {
      await restoreUnsentMessages();
      const isOnline = await isConnected();
      if (isOnline && !pass.signal.aborted) await this.runPass(pass.signal);
    } catch (error) {
      reportError(error, { module: 'SyncService', operation: 'syncAllPending' });
    } finally {
      if (this.currentPass === pass) this.currentPass = null;
    }
  }

  private async runPass(signal: AbortSignal): Promise<void> {
    const withRefused = this.shouldRetryRefused;
    this.shouldRetryRefused = false;
    await replayOfflineQueue({ withRefused });

    const migration = getMigrationState();
    const isMigrationUploading = migration.status === 'running' && migration.currentChatId;
    if (isMigrationUploading) return;
    const totalCount = await MessageRepository.getPendingCount();
    if (totalCount === 0) return;

    let isFirstChat = true;
    for (const chatId of await MessageRepository.getAllChatIds()) {
      // Skip groups, which upload their messages themselves, and chats that are not linked to a
      // conversation yet.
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
   * Uploads one batch of a chat. Does nothing if a batch of the chat is already being uploaded.
   * Never rejects: failures are logged and returned.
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
        ? await this.markOfficialMessagesSynced()
        : await this.uploadBatch(chatId, signal);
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

  private async uploadBatch(chatId: string, signal: AbortSignal): Promise<SyncResult> {
    const cid = getConversationId(chatId);
    if (!cid) return EMPTY_SYNC_RESULT;
    const backlog = this.getBacklog(chatId);
    const nextBatch = await backlog.getNextBatch();
    if (nextBatch.length === 0) return EMPTY_SYNC_RESULT;
    const ids = nextBatch.map(({ id }) => id);

    const updates = await runAfterOtherRequests(ids, async () => {
      const batch = await readPendingMessages(ids);
      if (batch.length === 0 || signal.aborted) return [];
      const results = await uploadMessages(chatId, cid, batch, WITHOUT_ERROR_TOASTS).catch(
        (error: unknown) => {
          backlog.recordFailure(batch);
          throw error;
        },
      );
      // After a sign-out, do not store the results: the next user's messages may have the same ids.
      if (signal.aborted) return [];
      backlog.recordSuccess(batch, results);
      assertHasResults(results);
      await storeUploadResults(chatId, batch, results);
      return results;
    });
    if (updates.length === 0) return EMPTY_SYNC_RESULT;
    await this.recordSyncTime(chatId);
    const syncedCount = updates.filter(({ status }) => status === 'synced').length;
    return { syncedCount, failedCount: updates.length - syncedCount };
  }

  /** Messages to the official assistant are never uploaded. */
  private async markOfficialMessagesSynced(): Promise<SyncResult> {
    const chatId = OFFICIAL_ASSISTANT_ID;
    const pending = await MessageRepository.getPendingMessages(chatId, this.config.batchSize);
    if (pending.length === 0) return EMPTY_SYNC_RESULT;
    const syncedAt = Date.now();
    await MessageRepository.batchUpdateSyncStatus(
      pending.map(({ id }) => ({ messageId: id, status: 'synced', syncedAt })),
    );
    await this.recordSyncTime(chatId);
    return { syncedCount: pending.length, failedCount: 0 };
  }

  /**
   * Uploads a message now. Resolves to true if the message is completely uploaded. Resolves to
   * false if the message stays pending for the next pass, or if the server has rejected it.
   */
  async syncMessage(chatId: string, message: LocalMessage): Promise<boolean> {
    const signal = getSessionSignal();
    if (chatId === OFFICIAL_ASSISTANT_ID) {
      await MessageRepository.updateSyncStatus(message.id, 'synced', Date.now());
      await this.recordSyncTime(chatId, message.id);
      return true;
    }
    const cid = getConversationId(chatId);
    const isKnownToServer = cid && getSender(chatId, message)?.serverId;
    if (!isKnownToServer) return false;
    const isOnline = await isConnected();
    if (!isOnline) return false;

    return runAfterOtherRequests([message.id], async () => {
      // Read the stored message, because the caller's copy may lack an edit, or the time may have
      // changed during the insert.
      const stored = await MessageRepository.getById(message.id);
      if (signal.aborted) return false;
      const isDeleted = !stored;
      if (isDeleted) return true;
      const isUploadedMeanwhile = stored.syncStatus === 'synced' && message.syncStatus !== 'synced';
      if (isUploadedMeanwhile || !canSyncMessage(stored)) return true;
      return this.uploadMessage(chatId, cid, stored, signal);
    });
  }

  private async uploadMessage(
    chatId: string,
    cid: string,
    message: LocalMessage,
    signal: AbortSignal,
  ): Promise<boolean> {
    try {
      const updates = await uploadMessages(chatId, cid, [message]);
      if (signal.aborted) return false;
      assertHasResults(updates);
      await storeUploadResults(chatId, [message], updates);
      if (updates.some(({ status }) => status === 'failed')) return false;
      await this.recordSyncTime(chatId, message.id);
      return true;
    } catch (error) {
      logger.warning(
        `[SyncService] Failed to sync message ${message.id} for chat ${chatId}:`,
        error,
      );
      // After a sign-out, do not change the status, because the database belongs to the next user.
      if (!signal.aborted) await MessageRepository.updateSyncStatus(message.id, 'pending');
      return false;
    }
  }

  private async recordSyncTime(chatId: string, newestMessageId?: string): Promise<void> {
    await MessageRepository.updateSyncMeta(chatId, {
      lastSyncedAt: Date.now(),
      newestMessageId,
      pendingUploadCount: await MessageRepository.getPendingCount(chatId),
    });
  }

  private getBacklog(chatId: string): UploadBacklog {
    const backlog = this.backlogs.get(chatId) ?? new UploadBacklog(chatId, this.config.batchSize);
    this.backlogs.set(chatId, backlog);
    return backlog;
  }

  private setStatus(status: SyncServiceStatus, chatId: string): void {
    this.status = status;
    this.listeners.forEach((listener) => listener(status, chatId));
  }
}

/**
 * Reads the current state of the messages, in the order of the ids. Leaves out messages that are
 * already uploaded.
 */
async function readPendingMessages(ids: string[]): Promise<LocalMessage[]> {
  const messages = await MessageRepository.getByIds(ids);
  const messagesById = new Map(messages.map((message) => [message.id, message]));
  return ids
    .flatMap((id) => messagesById.get(id) ?? [])
    .filter(({ syncStatus }) => syncStatus === 'pending');
}

function assertHasResults(updates: SyncStatusUpdate[]): void {
  if (updates.length === 0) throw new Error('The response has no result for any of the messages');
}

export const SyncService = new SyncServiceImpl();
