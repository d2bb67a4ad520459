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
  // Use a layout effect, because the normal effects of the screen and of its children run later, and
  // need an open chat. This also loads the messages before the screen sends other requests.
  useLayoutEffect(() => startChatSession(chat), [chat]);
  const isOnline = useIsConnected();
  useChatSync(chat, !view.isInitialLoading);
  useReloadChatWhenQuotesChange(chat);
  return { chat, view, isOnline };
}

/** Opens a chat, and keeps its messages up to date. Returns a function that closes the chat. */
function startChatSession(chat: ChatController): () => void {
  // The same chat can be open on two screens, one above the other. When the upper screen closes,
  // load the chat again on the lower screen, which may lack new messages.
  chat.open(() => void loadChat(chat));
  const stopLoading = keepChatLoaded(chat);
  const stopProactiveMessages = listenForProactiveMessages(chat);
  return () => {
    stopLoading();
    stopProactiveMessages();
    chat.close();
  };
}

/**
 * Loads the messages again when the name or id of the role or the user changes, because quotes
 * contain a copy of the name and id of their sender.
 */
function useReloadChatWhenQuotesChange(chat: ChatController): void {
  const { name, serverId } = useContact(chat.chatId).contact ?? {};
  const { profile } = useProfile();
  useEffect(() => {
    // Do nothing while the chat opens. `conversationId` is missing until the server has responded.
    const isLoadedFromServer = chat.history.conversationId !== undefined;
    if (isLoadedFromServer) void loadChat(chat);
  }, [chat, name, serverId, profile.name, profile.id]);
}
