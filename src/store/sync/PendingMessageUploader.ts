import { reportError } from '@/core/diagnostics';
import { getSessionSignal, memoizeUntilSignOut } from '@/core/events';
import { OFFICIAL_ASSISTANT_ID } from '@/model';
import { isConnected } from '@/platform/network';
import { MessageRepository } from '../messages/MessageRepository';
import { ChatUploader, NOTHING_UPLOADED, type UploadedBatch } from './ChatUploader';
import { recordChatUpload } from './storeMessageUploadResults';

export type SyncServiceStatus = 'idle' | 'syncing' | 'error';
export type SyncStatusListener = (status: SyncServiceStatus, chatId?: string) => void;

export interface SyncResult extends UploadedBatch {
  /** Whether the batch could not be uploaded. Its messages stay pending. */
  hasError?: boolean;
}

/**
 * Uploads pending messages in batches, at most one batch per chat at a time. Notifies listeners
 * when the upload of a batch begins, ends or fails.
 */
export class PendingMessageUploader {
  /** The uploaders of the current session, by chat id. */
  private readonly getUploaders = memoizeUntilSignOut(() => new Map<string, ChatUploader>());
  private readonly uploadingChatIds = new Set<string>();
  private readonly listeners = new Set<SyncStatusListener>();
  /** The status of the latest upload. All chats share this status. */
  private status: SyncServiceStatus = 'idle';

  /** `batchSize` is the maximum number of messages in one request. */
  constructor(private readonly batchSize: number) {}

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
   * Uploads one batch of a chat's pending messages. Never rejects: failures are reported and
   * returned. Does nothing if the device is offline, or while another batch of the chat is being
   * uploaded.
   */
  async uploadNextBatch(chatId: string): Promise<SyncResult> {
    if (this.uploadingChatIds.has(chatId)) return NOTHING_UPLOADED;
    this.uploadingChatIds.add(chatId);
    const signal = getSessionSignal();
    try {
      const isOfficial = chatId === OFFICIAL_ASSISTANT_ID;
      const canUpload = isOfficial || (await isConnected());
      if (!canUpload) return NOTHING_UPLOADED;
      this.setStatus('syncing', chatId);
      const result = isOfficial
        ? await markOfficialMessagesAsSynced(this.batchSize)
        : await this.getUploader(chatId).uploadNextBatch(signal);
      this.setStatus('idle', chatId);
      return result;
    } catch (error) {
      reportError(error, { module: 'SyncService', operation: 'syncPendingMessages', chatId });
      this.setStatus('error', chatId);
      return { ...NOTHING_UPLOADED, hasError: true };
    } finally {
      this.uploadingChatIds.delete(chatId);
    }
  }

  private getUploader(chatId: string): ChatUploader {
    const uploaders = this.getUploaders();
    const uploader = uploaders.get(chatId) ?? new ChatUploader(chatId, this.batchSize);
    uploaders.set(chatId, uploader);
    return uploader;
  }

  private setStatus(status: SyncServiceStatus, chatId: string): void {
    this.status = status;
    this.listeners.forEach((listener) => listener(status, chatId));
  }
}

/** Marks messages to the official assistant as synced, because they are never uploaded. */
async function markOfficialMessagesAsSynced(limit: number): Promise<UploadedBatch> {
  const pending = await MessageRepository.getPendingMessages(OFFICIAL_ASSISTANT_ID, limit);
  if (pending.length === 0) return NOTHING_UPLOADED;
  const syncedAt = Date.now();
  await MessageRepository.batchUpdateSyncStatus(
    pending.map(({ id }) => ({ messageId: id, status: 'synced', syncedAt })),
  );
  await recordChatUpload(OFFICIAL_ASSISTANT_ID);
  return { syncedCount: pending.length, failedCount: 0 };
}
