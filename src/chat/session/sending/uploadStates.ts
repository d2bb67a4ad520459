import { reportError } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import type { ChatController } from '../ChatController';

/*
 * What an open chat shows about the upload of its messages. These functions change only the view,
 * never the database.
 */

/**
 * Reads the upload states of all unsent messages from the database, and shows them in the list.
 * Never rejects.
 */
export async function showUploadStatesFromDatabase(chat: ChatController): Promise<void> {
  const { chatId, session, topmost } = chat;
  if (!topmost.isOnScreen() || !shouldUseDatabase(chatId)) return;
  const unsent = topmost.getView().messages.filter(({ syncStatus }) => syncStatus !== 'synced');
  try {
    // Send both queries together. The database runs queries in order, so overlapping calls of this
    // function then finish in order, and the newest state is shown last.
    const [pendingCount, stored] = await Promise.all([
      MessageRepository.getPendingCount(chatId),
      MessageRepository.getByIds(unsent.map(({ id }) => id)),
    ]);
    if (session.aborted) return;
    const storedById = new Map(stored.map((message) => [message.id, message]));
    chat.changeAllScreens(({ messages }) => ({
      messages: messages.map((shown) => copyUploadState(shown, storedById.get(shown.id))),
      pendingCount,
    }));
  } catch (error) {
    if (session.aborted) return;
    reportError(error, { module: 'useChatSync', operation: 'refreshUploadStates', chatId });
  }
}

/**
 * Changes the upload state that the chat shows for these messages, before the database stores it.
 * The state "synced" always comes from the database.
 */
export const updateSyncStatusInChat = (
  chat: ChatController,
  messageIds: string[],
  syncStatus: 'pending' | 'failed',
): void =>
  chat.changeAllScreens(({ messages }) => ({
    messages: messages.map((message) =>
      messageIds.includes(message.id) ? changeFields(message, { syncStatus }) : message,
    ),
  }));

/**
 * Shows messages as waiting, even if the device is online. Their ids need not be removed after the
 * upload, because the chat then ignores them.
 */
export function showMessagesAsWaitingForUpload(
  chat: ChatController,
  messages: LocalMessage[],
): void {
  const ids = messages.map(({ id }) => id);
  chat.changeAllScreens(({ messageIdsWaitingForUpload }) => ({
    messageIdsWaitingForUpload: [...new Set([...messageIdsWaitingForUpload, ...ids])],
  }));
}

function copyUploadState(shown: LocalMessage, stored?: LocalMessage): LocalMessage {
  // Ignore the initial state "local", because it may be outdated: the list shows new states before
  // the database stores them.
  if (!stored || stored.syncStatus === 'local') return shown;
  const { createdAt, syncStatus, syncedAt, serverMessageId } = stored;
  return changeFields(shown, { createdAt, syncStatus, syncedAt, serverMessageId });
}

/** Returns the same object if all fields stay the same, so that the message does not re-render. */
function changeFields(message: LocalMessage, changes: Partial<LocalMessage>): LocalMessage {
  const changed = { ...message, ...changes };
  const fields = Object.keys(changes) as (keyof LocalMessage)[];
  return fields.every((field) => changed[field] === message[field]) ? message : changed;
}
