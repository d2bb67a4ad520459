import { readContent, type LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { syncServerMessageFavorites } from '@/store/favorites';
import {
  normalizeServerMessages,
  OfflineQueue,
  parseRoleRecalledMessageAction,
  repairBrokenMessages,
  type ServerMessage,
} from '@/store/sync';
import { getQuoteNames } from '../quoteNames';

export interface StoredPage {
  /** Oldest first. */
  messages: LocalMessage[];
  /** Other messages of the chat, whose quotes can now be shown. */
  repaired?: LocalMessage[];
}

/** Stores a page of server messages, newest first, and gives them as the device has them. */
export async function storeServerMessages(
  chatId: string,
  cid: string,
  page: ServerMessage[],
): Promise<StoredPage> {
  syncServerMessageFavorites(page, cid);
  const incoming = withoutDeleted(chatId, page).reverse();
  const copies = await readCopies(chatId, incoming);
  const messages = normalizeServerMessages(incoming, copies, ...getQuoteNames(chatId)).map(
    withDeviceFields(copies),
  );
  if (!shouldUseDatabase(chatId) || !messages.length) return { messages };
  await MessageRepository.insertBatch(chatId, messages);
  return { messages, repaired: await repairQuotes(chatId, messages) };
}

/** The server still has what the user deleted while it could not be reached. */
function withoutDeleted(chatId: string, page: ServerMessage[]): ServerMessage[] {
  const deletions = OfflineQueue.getQueue().filter(
    (item) => item.chatId === chatId && item.type === 'delete',
  );
  const deletedIds = new Set(deletions.map(({ payload }) => payload.messageId));
  return page.filter(({ clientMessageId }) => !deletedIds.has(clientMessageId));
}

/** What is stored of the messages, and of those that they quote. */
async function readCopies(chatId: string, page: ServerMessage[]): Promise<LocalMessage[]> {
  if (!shouldUseDatabase(chatId)) return [];
  const ids = page.flatMap((message) => [message.clientMessageId, message.quotedClientMessageId]);
  return MessageRepository.getByIds([...new Set(ids.filter((id) => id !== undefined))]);
}

/** Storing the server's form of a message must not take away what only the device knows of it. */
function withDeviceFields(copies: LocalMessage[]): (message: LocalMessage) => LocalMessage {
  const known = new Map(copies.map((copy) => [copy.id, copy]));
  return (message) => {
    const copy = known.get(message.id);
    const { showVoiceGuide, version } = copy ?? {};
    return { showVoiceGuide, version, ...message, content: hideRecalled(message, copy) };
  };
}

/** The server keeps the words that were taken back, and marks them; the mark is not stored. */
function hideRecalled(message: LocalMessage, copy: LocalMessage | undefined): string {
  if (copy && readContent(copy.content).type === 'recalled_message') return copy.content;
  const recalled = parseRoleRecalledMessageAction(message);
  return recalled ? JSON.stringify(recalled) : message.content;
}

/** Messages that quote one of the new ones, which was missing until now. */
async function repairQuotes(chatId: string, candidates: LocalMessage[]): Promise<LocalMessage[]> {
  const ids = candidates.map(({ id }) => id);
  const broken = await MessageRepository.getBrokenQuoteMessages(chatId, ids);
  const repaired = repairBrokenMessages(broken, candidates, ...getQuoteNames(chatId));
  for (const { id, content } of repaired) await MessageRepository.updateContent(id, content, true);
  return repaired.map((message) => ({ ...message, version: (message.version ?? 1) + 1 }));
}
