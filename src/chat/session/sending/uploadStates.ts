import { reportError } from '@/core/diagnostics';
import type { LocalMessage, SyncStatus } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import type { OpenChat } from '../OpenChat';

/**
 * Shows the stored upload states in the list. Only rows whose state has changed re-render. Never
 * rejects.
 */
export async function showUploadStates({ latest: chat }: OpenChat): Promise<void> {
  if (!chat.isOnScreen() || !shouldUseDatabase(chat.chatId)) return;
  try {
    const waiting = chat.getView().messages.filter(({ syncStatus }) => syncStatus !== 'synced');
    const stored = await MessageRepository.getByIds(waiting.map(({ id }) => id));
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
    reportError(error, { module: 'useChatSync', operation: 'showUploadStates', chatId });
  }
}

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

function changeUploadStates(chat: OpenChat, states: UploadState[]): void {
  const known = new Map(states.map((state) => [state.id, state]));
  const hasMoved = ({ id, syncStatus }: LocalMessage) => {
    const state = known.get(id);
    return state !== undefined && state.syncStatus !== syncStatus;
  };
  chat.setMessages((messages) =>
    messages.some(hasMoved)
      ? messages.map((message) =>
          hasMoved(message) ? { ...message, ...known.get(message.id) } : message,
        )
      : messages,
  );
}
