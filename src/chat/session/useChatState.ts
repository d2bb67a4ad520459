import { useEffect, useLayoutEffect, useSyncExternalStore } from 'react';
import { useProfile } from '@/core/profile';
import { useIsConnected } from '@/platform/network';
import { useContact } from '@/roles/contacts';
import { useValueRecreatedOnKeyChange } from '@/ui/kit/useValueRecreatedOnKeyChange';
import { ChatController } from './ChatController';
import { keepChatLoaded, loadChat } from './reading/loadChat';
import { useChatSync } from './reading/useChatSync';
import { listenForProactiveMessages } from './replies/proactiveMessages';
import type { ChatViewState } from './types';

/**
 * Opens a chat while its screen is mounted, and returns what the screen shows. Keeps the chat in
 * sync with the device and the server.
 */
export function useChatState(
  chatId: string,
  targetMessageId?: string,
): { chat: ChatController; view: ChatViewState; isOnline: boolean } {
  const chat = useValueRecreatedOnKeyChange(
    `${chatId} ${targetMessageId ?? ''}`,
    () => new ChatController(chatId, targetMessageId),
  );
  const view = useSyncExternalStore(chat.subscribe, chat.getView, chat.getView);
  // A layout effect runs before all normal effects of the screen, so the messages load before the
  // screen sends any requests.
  useLayoutEffect(() => startChatSession(chat), [chat]);
  const isOnline = useIsConnected();
  useChatSync(chat, !view.isInitialLoading);
  useReloadChatWhenQuotesChange(chat);
  return { chat, view, isOnline };
}

/** Opens and loads a chat. Returns a function that closes it. */
function startChatSession(chat: ChatController): () => void {
  chat.open();
  const stopLoading = keepChatLoaded(chat);
  const stopProactiveMessages = listenForProactiveMessages(chat);
  return () => {
    stopLoading();
    stopProactiveMessages();
    // The same chat can be open on two screens, one above the other. When the upper screen closes,
    // load the chat again on the lower screen, which may lack new messages.
    const uncovered = chat.close();
    if (uncovered) void loadChat(uncovered);
  };
}

/**
 * Fetches the messages again when the name or id of the role or the user changes, because quoted
 * messages contain the name and the id of their sender.
 */
function useReloadChatWhenQuotesChange(chat: ChatController): void {
  const { name, serverId } = useContact(chat.chatId).contact ?? {};
  const { profile } = useProfile();
  useEffect(() => {
    // `conversationId` is missing until the chat is loaded for the first time. Before that, there
    // is nothing to reload.
    if (chat.history.conversationId) void loadChat(chat);
  }, [chat, name, serverId, profile.name, profile.id]);
}
