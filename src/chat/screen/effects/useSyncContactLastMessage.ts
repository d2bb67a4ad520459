import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { updateRole } from '@/core/state';
import type { Contact, LocalMessage } from '@/model';
import { getLastMessageInfo } from '@/roles/unread';
import type { UseChatResult } from '../../session/types';

type ChatPreview = Pick<
  Contact,
  'lastMessage' | 'lastMessageTime' | 'lastMessageRole' | 'lastMessageType' | 'lastAssistantMessage'
>;

/**
 * The delay before the preview is updated, in milliseconds. Lets the open chat show a new message
 * first, because a new preview also re-renders the list of chats.
 */
const PREVIEW_UPDATE_DELAY_MS = 50;

/**
 * The preview of a chat without messages. `lastMessageTime` is left out, so that the chat stays in
 * its position in the list of chats.
 */
const EMPTY_PREVIEW: Omit<ChatPreview, 'lastMessageTime'> = {
  lastMessage: '',
  lastMessageRole: undefined,
  lastMessageType: undefined,
  lastAssistantMessage: undefined,
};

function getChatPreview(messages: LocalMessage[], userId: string, name?: string): ChatPreview {
  if (messages.length === 0) return EMPTY_PREVIEW;
  const { lastMsg, lastAssistantMsg } = getLastMessageInfo(messages, {
    mode: 'both',
    currentUserId: userId,
    contact: name ? { name } : undefined,
  });
  return { ...lastMsg, lastAssistantMessage: lastAssistantMsg };
}

export type ChatFieldsForPreview = Pick<
  UseChatResult,
  'messages' | 'isInitialLoading' | 'loadMoreFailed' | 'hasNewer'
>;

/** Whether the chat's last message is loaded, or the chat is empty. */
function isEndOfChatLoaded(chat: ChatFieldsForPreview): boolean {
  if (chat.hasNewer) return false;
  if (chat.messages.length > 0) return true;
  // An empty list means an empty chat only if the messages were loaded without an error.
  return !chat.isInitialLoading && !chat.loadMoreFailed;
}

/**
 * Updates the chat's preview in the list of chats when the last message of the open chat changes.
 */
export function useSyncContactLastMessage(
  chat: ChatFieldsForPreview,
  userId: string,
  contact?: Contact,
) {
  const { language } = useTranslation().i18n;
  const { id, name } = contact ?? {};
  const { messages } = chat;
  // If the end of the chat is not loaded, keep the old preview.
  const canUpdate = isEndOfChatLoaded(chat);

  useEffect(() => {
    if (!id || !canUpdate) return;
    // Do not cancel this timer when the chat closes. Otherwise, the list of chats would keep the old
    // preview.
    setTimeout(
      () => updateRole(id, getChatPreview(messages, userId, name)),
      PREVIEW_UPDATE_DELAY_MS,
    );
    // Depend on the language, because previews such as "[Image]" are translated.
  }, [id, name, messages, userId, canUpdate, language]);
}
