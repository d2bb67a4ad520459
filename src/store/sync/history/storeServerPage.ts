import { getKindsWithProperty, parseMessageContent, type LocalMessage } from '@/model';
import { shouldUseDatabase } from '../../db/shouldUseDatabase';
import { syncServerMessageFavorites } from '../../favorites/favoritesList';
import type { HistoryRange } from '../../messages/completeRanges';
import { MessageRepository, type Messages } from '../../messages/MessageRepository';
import { OfflineQueue, queueDeleteMessage } from '../offlineQueue';
import { hasRequestInFlight } from '../requestsInFlight';
import { parseRoleRecalledMessageAction } from '../roleRecall';
import { normalizeServerMessages, repairBrokenMessages } from '../serverMessages';
import type { ServerMessage } from '../serverTypes';
import { applyQueuedEdits } from '../writeMessages';

/** A chat that has a conversation on the server. */
export interface ServerChat {
  chatId: string;
  cid: string;
}

interface ServerPage {
  /** Newest first. */
  messages: ServerMessage[];
  /**
   * The time range for which the page contains all messages. If set, the range is recorded as
   * complete.
   */
  completeRange?: HistoryRange;
  /** Ids of messages that have changed on this device since the page was requested. */
  changedIds: ReadonlySet<string>;
}

export interface StoredPage {
  /** The messages of the page as they are now stored on this device, oldest first. */
  messages: LocalMessage[];
  /**
   * Other messages of the chat that quote a message of this page. Their quotes had no text before.
   */
  repaired: LocalMessage[];
}

/**
 * Stores a page of server messages, and returns what to show. Edits and deletions on this device that
 * have not reached the server yet are kept.
 */
export async function storeServerPage(chat: ServerChat, page: ServerPage): Promise<StoredPage> {
  const { chatId, cid } = chat;
  const { changedIds, completeRange } = page;
  const unchanged = page.messages.filter(({ clientMessageId }) => !changedIds.has(clientMessageId));
  syncServerMessageFavorites(unchanged, cid);
  if (!shouldUseDatabase(chatId)) {
    const incoming = filterDeletedMessages(chatId, page, new Set()).reverse();
    const messages = normalizeServerMessages(chatId, incoming).map(applyRecallFlag);
    return { messages: applyQueuedEdits(messages), repaired: [] };
  }
  return MessageRepository.inTransaction(async (messages) => {
    const storedPage = await storeMessages(messages, chatId, page);
    if (completeRange) await messages.addCompleteRange(chatId, completeRange);
    return storedPage;
  });
}

async function storeMessages(
  messages: Messages,
  chatId: string,
  page: ServerPage,
): Promise<StoredPage> {
  if (page.messages.length === 0) return { messages: [], repaired: [] };
  const ids = page.messages.map(({ clientMessageId }) => clientMessageId);
  const deletedIds = await messages.getDeletedIds(ids);
  const incoming = filterDeletedMessages(chatId, page, deletedIds).reverse();

  const quotedIds = incoming.flatMap(({ quotedClientMessageId }) => quotedClientMessageId ?? []);
  const storedMessages = await messages.getByIds([...new Set([...ids, ...quotedIds])]);
  const storedById = new Map(storedMessages.map((message) => [message.id, message]));

  const current = normalizeServerMessages(chatId, incoming, storedMessages).flatMap((message) => {
    const stored = storedById.get(message.id);
    const isNewerOnDevice = page.changedIds.has(message.id) || hasRequestInFlight(message.id);
    // Show the message as it is on this device, because the server's copy is older. If the user has
    // deleted the message here, show nothing.
    if (isNewerOnDevice) return stored ?? [];
    return stored ? mergeWithStored(message, stored) : applyRecallFlag(message);
  });
  const changed = current.filter((message) => !isSameMessage(message, storedById.get(message.id)));
  // eslint-disable-next-line no-restricted-syntax -- if this fails, the server still has the messages
  await messages.insertBatch(chatId, changed);
  const added = changed.filter(({ id }) => !storedById.has(id));
  return { messages: current, repaired: await repairQuotes(messages, chatId, added) };
}

/**
 * Removes messages that the user has deleted on this device. If the deletion has already reached the
 * server, another device has uploaded the message again, so it is queued for another deletion.
 */
function filterDeletedMessages(
  chatId: string,
  { messages, changedIds }: ServerPage,
  deletedIds: ReadonlySet<string>,
): ServerMessage[] {
  const queuedDeletions = OfflineQueue.getQueue().filter(
    (item) => item.chatId === chatId && item.type === 'delete',
  );
  const queuedIds = new Set(queuedDeletions.map(({ payload }) => payload.messageId));
  return messages.filter(({ clientMessageId: id }) => {
    const isQueued = queuedIds.has(id);
    const isDeleted = deletedIds.has(id);
    if (isDeleted && !isQueued && !changedIds.has(id)) queueDeleteMessage(chatId, id);
    return !isDeleted && !isQueued;
  });
}

/** Adds the fields that only this device stores to the server's version of a message. */
function mergeWithStored(message: LocalMessage, stored: LocalMessage): LocalMessage {
  const { showVoiceGuide, version, error } = stored;
  const merged = applyRecallFlag({ ...message, showVoiceGuide, version, error });
  // If the user has recalled a message, trust only the server: the app may have been closed before
  // it sent the recall.
  const isConfirmed = message.role === 'assistant' || isRecall(merged);
  return isRecall(stored) && isConfirmed ? { ...merged, content: stored.content } : merged;
}

const isRecall = ({ content }: LocalMessage): boolean =>
  parseMessageContent(content).type === 'recalled_message';

const isSameMessage = (message: LocalMessage, stored: LocalMessage | undefined): boolean =>
  stored !== undefined &&
  message.content === stored.content &&
  message.createdAt === stored.createdAt &&
  message.syncStatus === stored.syncStatus &&
  message.serverMessageId === stored.serverMessageId;

const RECALLABLE_TYPES = getKindsWithProperty('isRecallableByUser');

/**
 * Converts a message that the server flags as recalled into the content that the device stores for
 * a recall. The server does not tell whether the role had seen the message, so assume that it had.
 */
function applyRecallFlag(message: LocalMessage): LocalMessage {
  if (!message.isRecalled) return message;
  const recall =
    message.role === 'user' ? toUserRecall(message) : parseRoleRecalledMessageAction(message);
  return recall ? { ...message, content: JSON.stringify(recall) } : message;
}

function toUserRecall({ content, createdAt }: LocalMessage): object | null {
  const originalPayload = parseMessageContent(content);
  if (!RECALLABLE_TYPES.has(originalPayload.type)) return null;
  return {
    type: 'recalled_message',
    source: 'user_manual',
    originalType: originalPayload.type,
    originalPayload,
    recallState: 'seen',
    recalledAt: createdAt,
  };
}

/** Adds the missing texts to stored quotes of the given messages. */
async function repairQuotes(
  messages: Messages,
  chatId: string,
  added: LocalMessage[],
): Promise<LocalMessage[]> {
  const addedIds = added.map(({ id }) => id);
  const broken = await messages.getBrokenQuoteMessages(chatId, addedIds);
  const repaired = repairBrokenMessages(chatId, broken, added);
  for (const { id, content } of repaired) {
    // eslint-disable-next-line no-restricted-syntax -- the message is in the database, see above
    await messages.updateContent(id, content, true);
  }
  return repaired.map((message) => ({ ...message, version: (message.version ?? 1) + 1 }));
}
