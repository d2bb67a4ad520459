import { useEffect, useLayoutEffect, useSyncExternalStore } from 'react';
import { useProfile } from '@/core/profile';
import { useContact } from '@/roles/contacts';
import { useKeyedState } from '@/ui/kit/useKeyedState';
import { OpenChat } from './OpenChat';
import { keepChatLoaded, loadChat } from './reading/loadChat';
import { useChatSync } from './reading/useChatSync';
import { listenForProactiveMessages } from './replies/proactiveMessages';
import type { ChatViewState } from './types';

/**
 * Opens a chat while its screen is mounted, and keeps it in sync with the device and the server.
 * Each new load of the chat cancels the previous one. There are three reasons to load it:
 * - The screen opens, or more data becomes available (`keepChatLoaded`).
 * - A screen above it with the same chat closes (`openAndLoadChat`).
 * - The role or the user has a new name (`useReloadChatAfterRename`).
 */
export function useChatState(
  chatId: string,
  targetMessageId?: string,
): { chat: OpenChat; view: ChatViewState; isOnline: boolean } {
  const chat = useKeyedState(
    `${chatId} ${targetMessageId ?? ''}`,
    () => new OpenChat(chatId, targetMessageId),
  );
  const view = useSyncExternalStore(chat.subscribe, chat.getView, chat.getView);
  // A layout effect runs before all other effects, so the messages load before any requests are
  // sent.
  useLayoutEffect(() => openAndLoadChat(chat), [chat]);
  const { isOnline } = useChatSync(chat, !view.isInitialLoading);
  useReloadChatAfterRename(chat);
  return { chat, view, isOnline };
}

/** Opens and loads a chat. Returns a function that closes it. */
function openAndLoadChat(chat: OpenChat): () => void {
  chat.open();
  const stopLoading = keepChatLoaded(chat);
  const stopProactiveMessages = listenForProactiveMessages(chat);
  return () => {
    stopLoading();
    stopProactiveMessages();
    // If a screen below shows the same chat, copy the changes that were made on this screen to the
    // screen below.
    const uncovered = chat.close();
    if (!uncovered?.isOnScreen()) return;
    uncovered.takeChangesFrom(chat);
    void loadChat(uncovered);
  };
}

/**
 * Quoted messages contain the names of the role and the user. The names are inserted when the
 * messages are fetched, so fetch the messages again after a name has changed.
 */
function useReloadChatAfterRename(chat: OpenChat): void {
  const { name, serverId } = useContact(chat.chatId).contact ?? {};
  const { profile } = useProfile();
  useEffect(() => {
    // Before the first load, `conversationId` is not set, so this effect does nothing.
    if (chat.history.conversationId) void loadChat(chat);
  }, [chat, name, serverId, profile.name, profile.id]);
}
