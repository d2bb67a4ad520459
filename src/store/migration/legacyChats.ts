import { SyncStorage } from '@/core/state';
import type { LocalMessage } from '@/model';
import { stableId } from './stableId';

/*
 * Earlier versions kept each chat as one list in the key-value store. These lists are only read;
 * a sign-out removes them.
 */

/** A chat as earlier versions left it, oldest message first. It fails when the list is no JSON. */
export function getChatByIdSync_INTERNAL(chatId: string): LocalMessage[] {
  const messages: unknown = JSON.parse(SyncStorage.getItem(`chat:${chatId}`) || '[]');
  return Array.isArray(messages) ? messages.filter(Boolean) : [];
}

const UUID = /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i;

/**
 * Gives old messages the form that the database needs: times that keep their order, and ids that
 * the server takes. They get the same ids each time, because an upload may have arrived without an
 * answer, and a damaged database gets a second copy.
 */
export function normalizeLegacyMessages(
  chatId: string,
  messages: Partial<LocalMessage>[],
): LocalMessage[] {
  const ids = new Set<string>();
  let time = 0;
  return messages.map((message, i) => {
    time = Math.max(message.createdAt ?? 0, time + 1);
    const { id = '', syncStatus, serverMessageId } = message;
    const isUsable = UUID.test(id) || (id && (syncStatus === 'synced' || serverMessageId));
    const ownId =
      isUsable && !ids.has(id) ? id : stableId(`${chatId} ${i} ${JSON.stringify(message)}`);
    ids.add(ownId);
    return {
      ...message,
      id: ownId,
      role: message.role ?? 'assistant',
      content: typeof message.content === 'string' ? message.content : '',
      createdAt: time,
      syncStatus: syncStatus || 'pending',
    };
  });
}
