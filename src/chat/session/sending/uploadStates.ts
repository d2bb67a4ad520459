import { reportError } from '@/core/diagnostics';
import type { LocalMessage, SyncStatus } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import type { OpenChat } from '../OpenChat';

/**
 * Reads the stored upload states of all unsent messages, and shows them in the list. Never rejects.
 */
export async function refreshUploadStates({ latest: chat }: OpenChat): Promise<void> {
  if (!chat.isOnScreen() || !shouldUseDatabase(chat.chatId)) return;
  try {
    const unsent = chat.getView().messages.filter(({ syncStatus }) => syncStatus !== 'synced');
    const stored = await MessageRepository.getByIds(unsent.map(({ id }) => id));
    const pendingCount = await MessageRepository.getPendingCount(chat.chatId);
    if (!chat.isOnScreen()) return;
    changeUploadStates(
      chat,
      stored
        // Skip texts that still await moderation according to the database, because the list may
        // already show them as approved.
        .filter(({ syncStatus }) => syncStatus !== 'local')
        .map(({ id, createdAt, syncStatus, syncedAt, serverMessageId }) => ({
          id,
          createdAt,
          syncStatus,
          syncedAt,
          serverMessageId,
        })),
    );
    chat.change({ pendingCount });
  } catch (error) {
    if (!chat.isOnScreen()) return;
    const { chatId } = chat;
    reportError(error, { module: 'useChatSync', operation: 'refreshUploadStates', chatId });
  }
}

/** Shows a new upload state of messages in the list. Does not store the state. */
export const showSyncStatus = (chat: OpenChat, ids: string[], syncStatus: SyncStatus): void =>
  changeUploadStates(
    chat,
    ids.map((id) => ({ id, syncStatus })),
  );

/** Marks messages whose upload or moderation got no response although the device is online. */
export function markMessagesStalled({ latest: chat }: OpenChat, messages: LocalMessage[]): void {
  const ids = messages.map(({ id }) => id);
  const { stalledIds } = chat.getView();
  chat.change({ stalledIds: [...new Set([...stalledIds, ...ids])] });
}

type UploadState = Pick<LocalMessage, 'id'> &
  Partial<Pick<LocalMessage, 'createdAt' | 'syncStatus' | 'syncedAt' | 'serverMessageId'>>;

/**
 * Updates the rows whose `syncStatus` has changed, so that only those re-render. Does not compare
 * the other fields of `UploadState`, since they change only together with `syncStatus`.
 */
function changeUploadStates(chat: OpenChat, states: UploadState[]): void {
  const known = new Map(states.map((state) => [state.id, state]));
  const hasNewState = ({ id, syncStatus }: LocalMessage) => {
    const state = known.get(id);
    return state !== undefined && state.syncStatus !== syncStatus;
  };
  chat.setMessages((messages) =>
    messages.some(hasNewState)
      ? messages.map((message) =>
          hasNewState(message) ? { ...message, ...known.get(message.id) } : message,
        )
      : messages,
  );
}
