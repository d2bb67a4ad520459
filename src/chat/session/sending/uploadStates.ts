import { reportError } from '@/core/diagnostics';
import type { LocalMessage, SyncStatus } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import type { ChatController } from '../ChatController';

/*
 * What the list shows about the upload of the user's messages:
 * - `syncStatus` of a message: how far its upload has come. The database has the same status.
 * - `messageIdsWaitingForUpload`: messages that could not be uploaded or moderated yet. This list is
 *   not stored. Ids stay in it after the upload, because the chat ignores the ids of uploaded
 *   messages.
 *
 * These functions never change the database. `chat` is the controller that has started the upload.
 */

/**
 * Returns the controllers whose messages must be updated:
 * - `chat.latest` belongs to the topmost screen of the chat, which the user sees.
 * - `chat` may belong to a covered or closed screen. The code that moderates texts and requests
 *   replies may still read its messages.
 *
 * Usually, `chat` and `chat.latest` are the same controller.
 */
const getControllersToUpdate = (chat: ChatController): Set<ChatController> =>
  new Set([chat, chat.latest]);

/**
 * Reads the stored upload states of all unsent messages, and shows them in the list. Never rejects.
 */
export async function showUploadStatesFromDatabase(chat: ChatController): Promise<void> {
  const { chatId } = chat;
  if (!chat.latest.isOnScreen() || !shouldUseDatabase(chatId)) return;
  try {
    const pendingCount = await MessageRepository.getPendingCount(chatId);
    const shown = chat.latest.getView().messages;
    const unsent = shown.filter(({ syncStatus }) => syncStatus !== 'synced');
    // Read the upload states last, immediately before they are shown. Otherwise, an overlapping
    // call could show newer states first, and this call would replace them with older ones.
    const stored = await MessageRepository.getByIds(unsent.map(({ id }) => id));
    if (chat.session.aborted) return;
    // Skip messages whose stored state is still "local" (not moderated yet), because the list may
    // already show a newer state.
    const moderated = stored.filter(({ syncStatus }) => syncStatus !== 'local');
    changeUploadStates(chat, moderated.map(toUploadState));
    chat.latest.change({ pendingCount });
  } catch (error) {
    if (!chat.latest.isOnScreen()) return;
    reportError(error, { module: 'useChatSync', operation: 'refreshUploadStates', chatId });
  }
}

export const updateSyncStatusInChat = (
  chat: ChatController,
  messageIds: string[],
  syncStatus: SyncStatus,
): void =>
  changeUploadStates(
    chat,
    messageIds.map((id) => ({ id, syncStatus })),
  );

/**
 * Marks messages that could not be uploaded or moderated yet, for example because the server did
 * not respond. The chat shows these messages as waiting, even if the device is online.
 */
export function showMessagesAsWaitingForUpload(
  chat: ChatController,
  messages: LocalMessage[],
): void {
  const ids = messages.map(({ id }) => id);
  for (const controller of getControllersToUpdate(chat)) {
    const { messageIdsWaitingForUpload } = controller.getView();
    controller.change({
      messageIdsWaitingForUpload: [...new Set([...messageIdsWaitingForUpload, ...ids])],
    });
  }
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

function changeUploadStates(chat: ChatController, states: MessageUploadState[]): void {
  const newStates = new Map(states.map((state) => [state.id, state]));
  const update = (message: LocalMessage): LocalMessage => {
    const state = newStates.get(message.id);
    // Keep the same object if the status has not changed, so that the row does not re-render. The
    // other fields change only together with `syncStatus`.
    if (state === undefined || state.syncStatus === message.syncStatus) return message;
    return { ...message, ...state };
  };
  for (const controller of getControllersToUpdate(chat)) {
    controller.setMessages((messages) => messages.map(update));
  }
}
