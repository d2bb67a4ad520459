import { logger } from '@/core/diagnostics';
import { getCidByChatId } from '@/core/state';
import type { LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { deleteMessagesApi, queueDeleteMessage } from '@/store/sync';
import type { MessagesUpdate } from '../types';

/** Deletes messages on the server, now or when it can be reached again. */
export async function deleteMessagesOnServer(chatId: string, ids: string[]): Promise<void> {
  const cid = getCidByChatId(chatId);
  if (!cid || ids.length === 0) return;
  try {
    await deleteMessagesApi(cid, ids);
  } catch (error) {
    logger.error('Failed to delete messages on server:', error);
    for (const id of ids) queueDeleteMessage(chatId, id);
  }
}

async function deleteMessagesOnDevice(chatId: string, ids: string[]): Promise<void> {
  if (!shouldUseDatabase(chatId)) return;
  try {
    await Promise.all(ids.map((id) => MessageRepository.delete(id)));
  } catch (error) {
    logger.error('Failed to delete messages from local DB:', error);
  }
}

/** Removes messages from the shown list, the device and the server. Gives what was removed. */
export function deleteMessagesFromAllSources(
  ids: string[],
  chatId: string,
  setMessages: (update: MessagesUpdate) => void,
  messages: readonly LocalMessage[],
): LocalMessage[] {
  if (ids.length === 0) return [];
  const isDeleted = ({ id }: LocalMessage) => ids.includes(id);
  void deleteMessagesOnDevice(chatId, ids);
  setMessages((shown) => shown.filter((message) => !isDeleted(message)));
  void deleteMessagesOnServer(chatId, ids);
  const deleted = messages.filter(isDeleted);
  // An upload that is under way would bring a message back, so that it is deleted once more.
  const isTravelling = ({ syncStatus }: LocalMessage) => syncStatus === 'pending';
  if (getCidByChatId(chatId)) {
    deleted.filter(isTravelling).forEach(({ id }) => queueDeleteMessage(chatId, id));
  }
  return deleted;
}
