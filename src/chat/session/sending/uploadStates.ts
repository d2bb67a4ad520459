import { reportError } from '@/core/diagnostics';
import type { LocalMessage, SyncStatus } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { findControllersOfOpenScreens, type ChatController } from '../ChatController';
import type { ChatViewState } from '../types';

/*
 * What an open chat shows about the upload of its messages. These functions change only the view,
 * never the database.
 */

/**
 * Reads the upload states of all unsent messages from the database, and shows them in the list.
 * Never rejects.
 */
export async function showUploadStatesFromDatabase(chat: ChatController): Promise<void> {
  const { chatId, latest } = chat;
  if (!latest.isOnScreen() || !shouldUseDatabase(chatId)) return;
  const unsent = latest.getView().messages.filter(({ syncStatus }) => syncStatus !== 'synced');
  try {
    // Send both queries together. The database runs queries in order, so overlapping calls of this
    // function then finish in order, and the newest state is shown last.
    const [pendingCount, stored] = await Promise.all([
      MessageRepository.getPendingCount(chatId),
      MessageRepository.getByIds(unsent.map(({ id }) => id)),
    ]);
    if (chat.session.aborted) return;
    const storedById = new Map(stored.map((message) => [message.id, message]));
    changeAllScreens(chat, ({ messages }) => ({
      messages: messages.map((shown) => copyUploadState(shown, storedById.get(shown.id))),
      pendingCount,
    }));
  } catch (error) {
    if (!chat.latest.isOnScreen()) return;
    reportError(error, { module: 'useChatSync', operation: 'refreshUploadStates', chatId });
  }
}

/** Changes the upload state that the chat shows for these messages. Does not store the state. */
export const updateSyncStatusInChat = (
  chat: ChatController,
  messageIds: string[],
  syncStatus: SyncStatus,
): void =>
  changeAllScreens(chat, ({ messages }) => ({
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
  changeAllScreens(chat, ({ messageIdsWaitingForUpload }) => ({
    messageIdsWaitingForUpload: [...new Set([...messageIdsWaitingForUpload, ...ids])],
  }));
}

/**
 * Changes all open screens of the chat. Also changes `chat` itself, even if its screen is closed,
 * because work in the background still reads its messages.
 */
function changeAllScreens(
  chat: ChatController,
  getChanges: (view: ChatViewState) => Partial<ChatViewState>,
): void {
  const screens = new Set([chat, ...findControllersOfOpenScreens(chat.chatId)]);
  screens.forEach((screen) => screen.change(getChanges(screen.getView())));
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
