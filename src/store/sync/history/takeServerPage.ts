import { readContent, type LocalMessage } from '@/model';
import { shouldUseDatabase } from '../../db/shouldUseDatabase';
import { syncServerMessageFavorites } from '../../favorites/favoritesList';
import { MessageRepository, type Messages } from '../../messages/MessageRepository';
import type { Stretch } from '../../messages/stretches';
import type { ServerMessage } from '../backendMessage';
import { OfflineQueue, queueDeleteMessage } from '../offlineQueue';
import { isUnderWay } from '../requestTurns';
import { normalizeServerMessages, repairBrokenMessages } from '../serverMessages';
import { withWaitingChanges } from '../writeMessages';
import { showRecall } from './showRecall';

/** A chat that the server knows. */
export interface ServerChat {
  chatId: string;
  cid: string;
}

interface ServerPage {
  /** Newest first. */
  messages: ServerMessage[];
  /** The page has all that the server holds of it, which is to be noted. */
  stretch?: Stretch;
  /** What was changed here since the page was asked for. */
  changedIds: ReadonlySet<string>;
}

export interface TakenPage {
  /** As the device has them now, oldest first. */
  messages: LocalMessage[];
  /** Other messages of the chat, whose quotes can now be shown. */
  repaired: LocalMessage[];
}

/**
 * Stores what a page of the server brings: new messages, and what became of those that the device
 * has. What was changed or deleted here and has not reached the server stays as it is.
 */
export async function takeServerPage(chat: ServerChat, page: ServerPage): Promise<TakenPage> {
  const { chatId, cid } = chat;
  const { changedIds } = page;
  const unchanged = page.messages.filter((message) => !changedIds.has(message.clientMessageId));
  syncServerMessageFavorites(unchanged, cid);
  if (!shouldUseDatabase(chatId)) {
    const incoming = withoutDeleted(chatId, page, new Set()).reverse();
    const messages = normalizeServerMessages(chatId, incoming);
    return { messages: withWaitingChanges(messages.map(showRecall)), repaired: [] };
  }
  return MessageRepository.inTransaction(async (messages) => {
    const taken = await storePage(messages, chat, page);
    if (page.stretch) await messages.addCompleteStretch(chatId, page.stretch);
    return taken;
  });
}

async function storePage(
  messages: Messages,
  chat: ServerChat,
  page: ServerPage,
): Promise<TakenPage> {
  const { chatId } = chat;
  if (page.messages.length === 0) return { messages: [], repaired: [] };
  const ids = page.messages.map(({ clientMessageId }) => clientMessageId);
  const incoming = withoutDeleted(chatId, page, await messages.getDeletedIds(ids)).reverse();

  const quotedIds = incoming.flatMap(({ quotedClientMessageId }) => quotedClientMessageId ?? []);
  const stored = await messages.getByIds([...new Set([...ids, ...quotedIds])]);
  const copies = new Map(stored.map((message) => [message.id, message]));
  const isNewerHere = (id: string) => page.changedIds.has(id) || isUnderWay(id);
  const current = normalizeServerMessages(chatId, incoming, stored).flatMap((message) => {
    const copy = copies.get(message.id);
    if (isNewerHere(message.id)) return copy ?? [];
    return withOwnFields(message, copy);
  });
  const news = current.filter((message) => !isStored(message, copies.get(message.id)));
  // eslint-disable-next-line no-restricted-syntax -- the server has them, and gives them again
  await messages.insertBatch(chatId, news);
  const added = news.filter(({ id }) => !copies.has(id));
  return { messages: current, repaired: await repairQuotes(messages, chat, added) };
}

/**
 * The server still has what the user deleted while it could not be reached. And it has it again
 * when another device brought it over since; then it is deleted once more.
 */
function withoutDeleted(
  chatId: string,
  { messages, changedIds }: ServerPage,
  deletedIds: ReadonlySet<string>,
): ServerMessage[] {
  const deletions = OfflineQueue.getQueue().filter(
    (item) => item.chatId === chatId && item.type === 'delete',
  );
  const waitingIds = new Set(deletions.map(({ payload }) => payload.messageId));
  return messages.filter(({ clientMessageId: id }) => {
    if (deletedIds.has(id) && !waitingIds.has(id) && !changedIds.has(id)) {
      queueDeleteMessage(chatId, id);
    }
    return !deletedIds.has(id) && !waitingIds.has(id);
  });
}

/**
 * The server does not know everything that the device does. But what the user took back is gone
 * only once the server says so: the app may have been closed before it was asked.
 */
function withOwnFields(message: LocalMessage, copy: LocalMessage | undefined): LocalMessage {
  if (!copy) return showRecall(message);
  const { showVoiceGuide, version, error } = copy;
  const own = { ...message, showVoiceGuide, version, error };
  const known = showRecall(own);
  const isConfirmed = own.role === 'assistant' || isRecall(known);
  return isRecall(copy) && isConfirmed ? { ...own, content: copy.content } : known;
}

const isRecall = ({ content }: LocalMessage): boolean =>
  readContent(content).type === 'recalled_message';

const isStored = (message: LocalMessage, copy: LocalMessage | undefined): boolean =>
  copy !== undefined &&
  message.content === copy.content &&
  message.createdAt === copy.createdAt &&
  message.syncStatus === copy.syncStatus &&
  message.serverMessageId === copy.serverMessageId;

/** Messages that quote one of the new ones, which was missing until now. */
async function repairQuotes(
  messages: Messages,
  { chatId }: ServerChat,
  added: LocalMessage[],
): Promise<LocalMessage[]> {
  const broken = await messages.getBrokenQuoteMessages(
    chatId,
    added.map(({ id }) => id),
  );
  const repaired = repairBrokenMessages(chatId, broken, added);
  for (const { id, content } of repaired) {
    // eslint-disable-next-line no-restricted-syntax -- it has just been read here
    await messages.updateContent(id, content, true);
  }
  return repaired.map((message) => ({ ...message, version: (message.version ?? 1) + 1 }));
}
