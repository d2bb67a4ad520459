import type { LocalMessage } from '@/model';
import { deleteMessages } from '@/store/sync';
import type { MessagesUpdate } from '../types';

/**
 * Deletes the messages with the given ids from the open chat, the device and the server. Returns
 * the entries of `messages` that have these ids.
 */
export function deleteMessagesFromAllSources(
  ids: string[],
  chatId: string,
  setMessages: (update: MessagesUpdate) => void,
  messages: readonly LocalMessage[],
): LocalMessage[] {
  if (ids.length === 0) return [];
  const isDeleted = ({ id }: LocalMessage) => ids.includes(id);
  setMessages((shown) => shown.filter((message) => !isDeleted(message)));
  void deleteMessages(chatId, ids);
  return messages.filter(isDeleted);
}
