import { QUIETLY } from '@/core/api';
import { logger, reportError } from '@/core/diagnostics';
import { EVENTS, getSessionSignal, listen } from '@/core/events';
import { getCidByChatId } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type LocalMessage } from '@/model';
import { isConnected, subscribeNetwork } from '@/platform/network';
import { getConversationId, getSender } from '../chats';
import { MessageRepository } from '../messages/MessageRepository';
import type { StatusUpdate } from '../messages/types';
import { getMigrationState } from '../migration/migrationState';
import { Backlog } from './Backlog';
import { canSyncMessage } from './conversion';
import { replayOfflineQueue } from './replayOfflineQueue';
import { recordUploads } from './recordUploads';
import { afterOtherRequests } from './requestTurns';
import { restoreUnsentMessages } from './unsentMessages';
import { uploadMessages } from './uploadMessages';

export type SyncServiceStatus = 'idle' | 'syncing' | 'error';
export type SyncStatusListener = (status: SyncServiceStatus, chatId?: string) => void;

/** What a batch brought about. */
export interface SyncResult {
  syncedCount: number;
  failedCount: number;
  /** The batch got no answer; its messages still wait. */
  hasError?: boolean;
}

const NOTHING_DONE: SyncResult = { syncedCount: 0, failedCount: 0 };

const DEFAULT_CONFIG = {
  /** Messages of a chat in one request. */
  batchSize: 50,
  /** Milliseconds between two passes over all chats. */
  timerInterval: 30_000,
  /** Milliseconds between two chats of a pass. */
  chatSyncInterval: 5_000,
};

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** Brings messages to the server. Its passes leave groups alone, which ask while they are open. */
export class SyncServiceImpl {
  static readonly OFFICIAL_ASSISTANT_ID = OFFICIAL_ASSISTANT_ID;

  private readonly config: typeof DEFAULT_CONFIG;
  private readonly listeners = new Set<SyncStatusListener>();
  private readonly syncingChatIds = new Set<string>();
  private readonly backlogs = new Map<string, Backlog>();
  private status: SyncServiceStatus = 'idle';
  /** What is under way over all chats. `stop` forgets it, so that it holds up nobody after it. */
  private pass: AbortController | null = null;
  /** The next pass also tries again what the server had refused. */
  private isRetryDue = false;
  private end: (() => void) | null = null;

  constructor(config: Partial<typeof DEFAULT_CONFIG> = {}) {
    this.config = { ...DEFAULT_CONFIG, ...config };
  }

  start(): void {
    if (this.end) return;
    const timer = setInterval(() => void this.syncAllPending(), this.config.timerInterval);
    const retry = () => {
      this.isRetryDue = true;
      void this.syncAllPending();
    };
    const stopListening = [
      listen(EVENTS.LOGOUT, () => this.stop()),
      subscribeNetwork((connected) => {
        if (connected) retry();
      }),
    ];
    this.end = () => {
      clearInterval(timer);
      stopListening.forEach((stop) => stop());
    };
    retry();
  }

  /** What is under way ends by itself. */
  stop(): void {
    this.end?.();
    this.end = null;
    this.pass?.abort();
    this.pass = null;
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

  /** One pass over all chats. */
  async syncAllPending(): Promise<void> {
    if (this.pass) return;
    const pass = new AbortController();
    this.pass = pass;
    try {
      await restoreUnsentMessages();
      if (await isConnected()) await this.runPass(pass.signal);
    } catch (error) {
      reportError(error, { module: 'SyncService', operation: 'syncAllPending' });
    }
    if (this.pass === pass) this.pass = null;
  }

  private async runPass(signal: AbortSignal): Promise<void> {
    if (signal.aborted) return;
    const withRefused = this.isRetryDue;
    this.isRetryDue = false;
    await replayOfflineQueue({ withRefused });

    const migration = getMigrationState();
    const isMigrationUploading = migration.status === 'running' && migration.currentChatId;
    if (isMigrationUploading || !(await MessageRepository.getPendingCount())) return;

    let isFirst = true;
    for (const chatId of await MessageRepository.getAllChatIds()) {
      if (!getCidByChatId(chatId) || !(await MessageRepository.getPendingCount(chatId))) continue;
      if (!isFirst) await wait(this.config.chatSyncInterval);
      isFirst = false;
      if (signal.aborted) return;
      await this.syncPendingMessages(chatId);
    }
  }

  /** One batch of a chat. It never fails; a second call for a chat under way does nothing. */
  async syncPendingMessages(chatId: string): Promise<SyncResult> {
    if (this.syncingChatIds.has(chatId)) return NOTHING_DONE;
    this.syncingChatIds.add(chatId);
    try {
      const isOfficial = chatId === OFFICIAL_ASSISTANT_ID;
      if (!isOfficial && !(await isConnected())) return NOTHING_DONE;
      this.announce('syncing', chatId);
      const result = await (isOfficial ? this.settleOfficial() : this.uploadBatch(chatId));
      this.announce('idle', chatId);
      return result;
    } catch (error) {
      reportError(error, { module: 'SyncService', operation: 'syncPendingMessages', chatId });
      this.announce('error', chatId);
      return { ...NOTHING_DONE, hasError: true };
    } finally {
      this.syncingChatIds.delete(chatId);
    }
  }

  private async uploadBatch(chatId: string): Promise<SyncResult> {
    const signal = getSessionSignal();
    const cid = getConversationId(chatId);
    const backlog = this.getBacklog(chatId);
    const ids = cid ? (await backlog.next()).map(({ id }) => id) : [];
    if (!cid || !ids.length) return NOTHING_DONE;

    const updates = await afterOtherRequests(ids, async () => {
      const batch = await readPending(ids);
      if (!batch.length || signal.aborted) return [];
      const answers = await uploadMessages(chatId, cid, batch, QUIETLY).catch((error: unknown) => {
        backlog.failed(batch);
        throw error;
      });
      if (signal.aborted) return [];
      backlog.succeeded(batch, answers);
      assertAnswered(answers);
      await recordUploads(chatId, batch, answers);
      return answers;
    });
    if (!updates.length) return NOTHING_DONE;
    await this.noteSync(chatId);
    const syncedCount = updates.filter(({ status }) => status === 'synced').length;
    return { syncedCount, failedCount: updates.length - syncedCount };
  }

  /** The official assistant's messages never travel. */
  private async settleOfficial(): Promise<SyncResult> {
    const chatId = OFFICIAL_ASSISTANT_ID;
    const pending = await MessageRepository.getPendingMessages(chatId, this.config.batchSize);
    if (!pending.length) return NOTHING_DONE;
    const syncedAt = Date.now();
    await MessageRepository.batchUpdateSyncStatus(
      pending.map(({ id }) => ({ messageId: id, status: 'synced', syncedAt })),
    );
    await this.noteSync(chatId);
    return { syncedCount: pending.length, failedCount: 0 };
  }

  /**
   * Uploads one message now. False means that it still has to travel: it waits for the next pass,
   * or the server has refused it.
   */
  async syncMessage(chatId: string, message: LocalMessage): Promise<boolean> {
    if (chatId === OFFICIAL_ASSISTANT_ID) {
      await MessageRepository.updateSyncStatus(message.id, 'synced', Date.now());
      await this.noteSync(chatId, message.id);
      return true;
    }
    const signal = getSessionSignal();
    const cid = getConversationId(chatId);
    // A chat that is not bound yet keeps its messages waiting.
    if (!cid || !getSender(chatId, message)?.serverId || !(await isConnected())) return false;
    return afterOtherRequests([message.id], async () => {
      // What the caller holds may lack an edit, or the place that the message got after a clear.
      const current = await MessageRepository.getById(message.id);
      if (signal.aborted) return false;
      // It was deleted meanwhile, or somebody else has brought it over.
      const isDone = current?.syncStatus === 'synced' && message.syncStatus !== 'synced';
      if (!current || isDone || !canSyncMessage(current)) return true;
      return this.uploadOne(chatId, cid, current);
    });
  }

  private async uploadOne(chatId: string, cid: string, message: LocalMessage): Promise<boolean> {
    const signal = getSessionSignal();
    try {
      const updates = await uploadMessages(chatId, cid, [message]);
      if (signal.aborted) return false;
      assertAnswered(updates);
      await recordUploads(chatId, [message], updates);
      if (updates.some(({ status }) => status === 'failed')) return false;
      await this.noteSync(chatId, message.id);
      return true;
    } catch (error) {
      logger.warning(
        `[SyncService] Failed to sync message ${message.id} for chat ${chatId}:`,
        error,
      );
      await MessageRepository.updateSyncStatus(message.id, 'pending');
      return false;
    }
  }

  private async noteSync(chatId: string, newestMessageId?: string): Promise<void> {
    await MessageRepository.updateSyncMeta(chatId, {
      lastSyncedAt: Date.now(),
      newestMessageId,
      pendingUploadCount: await MessageRepository.getPendingCount(chatId),
    });
  }

  private getBacklog(chatId: string): Backlog {
    const backlog = this.backlogs.get(chatId) ?? new Backlog(chatId, this.config.batchSize);
    this.backlogs.set(chatId, backlog);
    return backlog;
  }

  private announce(status: SyncServiceStatus, chatId: string): void {
    this.status = status;
    this.listeners.forEach((listener) => listener(status, chatId));
  }
}

/** Those of the messages that still wait, as they are stored now, in the order of the ids. */
async function readPending(ids: string[]): Promise<LocalMessage[]> {
  const stored = new Map(
    (await MessageRepository.getByIds(ids)).map((message) => [message.id, message]),
  );
  return ids
    .flatMap((id) => stored.get(id) ?? [])
    .filter(({ syncStatus }) => syncStatus === 'pending');
}

function assertAnswered(updates: StatusUpdate[]): void {
  if (!updates.length) throw new Error('The server has answered for none of the messages');
}

export const SyncService = new SyncServiceImpl();
