import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { shouldUseDatabase } from '../../db/shouldUseDatabase';
import { MessageRepository } from '../../messages/MessageRepository';
import { getChatDetails } from '../chatMessagesApi';
import type { ServerChat } from './storeServerPage';

/**
 * The time when the user last cleared an open chat, or 0 if the chat was never cleared. The server
 * still returns earlier messages, but they are hidden.
 */
export class LastClearTime {
  /** The clear time in the latest response of the server. Undefined before the first response. */
  private latest?: number;

  constructor(private readonly chat: ServerChat) {}

  async fetch(): Promise<number> {
    const details = await getChatDetails(this.chat.cid, WITHOUT_ERROR_TOASTS);
    return details.clearMessagesTs ?? 0;
  }

  /** Stores the clear time that `fetch` has returned, and records that the chat was synced now. */
  async store(clearMessagesTs: number): Promise<void> {
    const { chatId } = this.chat;
    this.latest = clearMessagesTs;
    if (!shouldUseDatabase(chatId)) return;
    await MessageRepository.updateSyncMeta(chatId, {
      clearMessagesTs: clearMessagesTs || undefined,
      lastSyncedAt: Date.now(),
    });
  }

  /** Returns the clear time that is stored on this device. Sends no request. */
  async read(): Promise<number> {
    const { chatId } = this.chat;
    if (this.latest !== undefined) return this.latest;
    if (!shouldUseDatabase(chatId)) return 0;
    const syncMeta = await MessageRepository.getSyncMeta(chatId);
    return syncMeta.clearMessagesTs ?? 0;
  }
}
