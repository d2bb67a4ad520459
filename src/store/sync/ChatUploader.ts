import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { OFFICIAL_ASSISTANT_ID, type LocalMessage } from '@/model';
import { getConversationId } from '../chats';
import { MessageRepository } from '../messages/MessageRepository';
import type { SyncStatusUpdate } from '../messages/types';
import type { ServerChat } from './history/storeServerPage';
import { runAfterOtherRequests } from './requestsInFlight';
import { recordSyncTime, storeUploadResults } from './storeUploadResults';
import { UploadBacklog } from './UploadBacklog';
import { uploadMessages } from './uploadMessages';

/** The result of uploading one batch. */
export interface SyncResult {
  syncedCount: number;
  /** The number of messages that the server has rejected. */
  failedCount: number;
  /** Whether the batch could not be uploaded. Its messages stay pending. */
  hasError?: boolean;
}

export const EMPTY_SYNC_RESULT: SyncResult = { syncedCount: 0, failedCount: 0 };

/** Uploads messages of one chat at a time, and stores the results. `SyncService` decides when. */
export class ChatUploader {
  private readonly backlogs = new Map<string, UploadBacklog>();

  /** `batchSize` is the maximum number of messages in one request. */
  constructor(private readonly batchSize: number) {}

  /**
   * Clears the records of failed uploads. A failure makes the next batches smaller, so this
   * restores their full size.
   */
  reset(): void {
    this.backlogs.clear();
  }

  /** Uploads the next pending messages of a chat. Rejects if the server does not respond. */
  async uploadNextBatch(chatId: string, signal: AbortSignal): Promise<SyncResult> {
    const cid = getConversationId(chatId);
    if (!cid) return EMPTY_SYNC_RESULT;
    const backlog = this.getBacklog(chatId);
    const nextBatch = await backlog.getNextBatch();
    if (nextBatch.length === 0) return EMPTY_SYNC_RESULT;
    const ids = nextBatch.map(({ id }) => id);

    const updates = await runAfterOtherRequests(ids, async () => {
      // Read the messages again, because another request may have uploaded some of them in the
      // meantime.
      const batch = await readPendingMessages(ids);
      if (batch.length === 0 || signal.aborted) return [];
      return uploadAndStoreBatch({ chatId, cid }, batch, { backlog, signal });
    });
    if (updates.length === 0) return EMPTY_SYNC_RESULT;
    await recordSyncTime(chatId);
    const syncedCount = updates.filter(({ status }) => status === 'synced').length;
    return { syncedCount, failedCount: updates.length - syncedCount };
  }

  /** Messages to the official assistant are never uploaded, so mark them as synced. */
  async markOfficialMessagesSynced(): Promise<SyncResult> {
    const chatId = OFFICIAL_ASSISTANT_ID;
    const pending = await MessageRepository.getPendingMessages(chatId, this.batchSize);
    if (pending.length === 0) return EMPTY_SYNC_RESULT;
    const syncedAt = Date.now();
    await MessageRepository.batchUpdateSyncStatus(
      pending.map(({ id }) => ({ messageId: id, status: 'synced', syncedAt })),
    );
    await recordSyncTime(chatId);
    return { syncedCount: pending.length, failedCount: 0 };
  }

  private getBacklog(chatId: string): UploadBacklog {
    const backlog = this.backlogs.get(chatId) ?? new UploadBacklog(chatId, this.batchSize);
    this.backlogs.set(chatId, backlog);
    return backlog;
  }
}

/** Uploads the messages and stores the results. Returns no results if the user has signed out. */
async function uploadAndStoreBatch(
  { chatId, cid }: ServerChat,
  batch: LocalMessage[],
  { backlog, signal }: { backlog: UploadBacklog; signal: AbortSignal },
): Promise<SyncStatusUpdate[]> {
  const results = await uploadMessages(chatId, cid, batch, WITHOUT_ERROR_TOASTS).catch(
    (error: unknown) => {
      backlog.recordFailure(batch);
      throw error;
    },
  );
  // After a sign-out, do not store the results: the next user's messages may have the same ids.
  if (signal.aborted) return [];
  backlog.recordSuccess(batch, results);
  await storeUploadResults(chatId, batch, results);
  return results;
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
