import { SyncStorage } from '@/core/state';
import type { LocalMessage } from '@/model';
import { createId } from '@/platform/ids';

/*
 * Earlier versions kept each chat as one list in the key-value store. These lists are only read;
 * a sign-out removes them.
 */

/** A chat as earlier versions left it, oldest message first. It fails when the list is no JSON. */
export function getChatByIdSync_INTERNAL(chatId: string): LocalMessage[] {
  const messages: unknown = JSON.parse(SyncStorage.getItem(`chat:${chatId}`) || '[]');
  return Array.isArray(messages) ? messages.filter(Boolean) : [];
}

/**
 * Gives old messages the form that the database needs: times that keep their order, and ids of
 * their own. The server knows an uploaded message by its id, so that one keeps it.
 */
export function normalizeLegacyMessages(messages: Partial<LocalMessage>[]): LocalMessage[] {
  let time = 0;
  return messages.map((message) => {
    time = Math.max(message.createdAt ?? 0, time + 1);
    const isUploaded = message.id && (message.syncStatus === 'synced' || message.serverMessageId);
    return {
      ...message,
      id: isUploaded && message.id ? message.id : createId(),
      role: message.role ?? 'assistant',
      content: typeof message.content === 'string' ? message.content : '',
      createdAt: time,
      syncStatus: message.syncStatus || 'pending',
    };
  });
}
