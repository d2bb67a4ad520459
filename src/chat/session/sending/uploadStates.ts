import { reportError } from '@/core/diagnostics';
import type { LocalMessage, SyncStatus } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import type { ChatController } from '../ChatController';

/*
 * What the list shows about the upload of the user's messages:
 * - `syncStatus` of a message: how far its upload has come. The database has the same status.
 * - `messageIdsWaitingForUpload`: messages that could not be uploaded or moderated yet. This list is not stored.
 *
 * These functions never change the database. The same chat can be open on several screens. All
 * functions change the topmost screen (`chat.latest`), because the screen that has started an
 * upload may be covered or closed when the upload ends.
 */

/**
 * Reads the stored upload states of all unsent messages, and shows them in the list. Never rejects.
 */
export async function showUploadStatesFromDatabase(openChat: ChatController): Promise<void> {
  const chat = openChat.latest;
  if (!chat.isOnScreen() || !shouldUseDatabase(chat.chatId)) return;
  try {
    const unsent = chat.getView().messages.filter(({ syncStatus }) => syncStatus !== 'synced');
    const stored = await MessageRepository.getByIds(unsent.map(({ id }) => id));
    const pendingCount = await MessageRepository.getPendingCount(chat.chatId);
    if (!chat.isOnScreen()) return;
    // Skip messages whose stored state is still "local" (not moderated yet), because the list may
    // already show a newer state.
    const moderated = stored.filter(({ syncStatus }) => syncStatus !== 'local');
    changeUploadStates(chat, moderated.map(toUploadState));
    chat.change({ pendingCount });
  } catch (error) {
    if (!chat.isOnScreen()) return;
    const { chatId } = chat;
    reportError(error, { module: 'useChatSync', operation: 'refreshUploadStates', chatId });
  }
}

/**
 * The same chat can be open on several screens. Shows the new upload state on the screen of `chat`
 * and on the topmost screen, because the topmost screen may show another part of the chat, without
 * these messages.
 */
export function showSyncStatus(chat: ChatController, ids: string[], syncStatus: SyncStatus): void {
  const states = ids.map((id) => ({ id, syncStatus }));
  changeUploadStates(chat, states);
  changeUploadStates(chat.latest, states);
}

/**
 * Marks messages that could not be uploaded or moderated yet, for example because the server did
 * not respond. The chat shows these messages as waiting, even if the device is online.
 */
export function showMessagesAsWaitingForUpload(
  openChat: ChatController,
  messages: LocalMessage[],
): void {
  const chat = openChat.latest;
  const ids = messages.map(({ id }) => id);
  const { messageIdsWaitingForUpload } = chat.getView();
  chat.change({
    messageIdsWaitingForUpload: [...new Set([...messageIdsWaitingForUpload, ...ids])],
  });
}

/** The fields of a message that an upload changes. */
type MessageUploadState = Pick<LocalMessage, 'id'> &
  Partial<Pick<LocalMessage, 'createdAt' | 'syncStatus' | 'syncedAt' | 'serverMessageId'>>;

const toUploadState = ({
  id,
  createdAt,
  syncStatus,
  syncedAt,
  serverMessageId,
}: LocalMessage): MessageUploadState => ({ id, createdAt, syncStatus, syncedAt, serverMessageId });

/**
 * Updates only the messages whose `syncStatus` has changed, so that the other rows do not
 * re-render. The other fields need no check, because they change only together with `syncStatus`.
 */
function changeUploadStates(chat: ChatController, states: MessageUploadState[]): void {
  const newStates = new Map(states.map((state) => [state.id, state]));
  const hasNewState = ({ id, syncStatus }: LocalMessage) => {
    const state = newStates.get(id);
    return state !== undefined && state.syncStatus !== syncStatus;
  };
  chat.setMessages((messages) =>
    messages.some(hasNewState)
      ? messages.map((message) =>
          hasNewState(message) ? { ...message, ...newStates.get(message.id) } : message,
        )
      : messages,
  );
}
