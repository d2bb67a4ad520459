import { useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { EVENTS, listenToEvent } from '@/core/events';
import { useProfile } from '@/core/profile';
import { getCidByChatId } from '@/core/state';
import { useContact } from '@/roles/contacts';
import { OpenChat } from './OpenChat';
import { loadChat } from './reading/loadChat';
import { useChatSync } from './reading/useChatSync';
import { listenForMessagesOfBlockingRole } from './replies/blockedMessages';
import type { ChatViewState } from './types';

/**
 * Returns the result of `create`, which is called again only if `key` changes. Unlike `useMemo`,
 * React never discards the result, so use this hook for objects that hold state.
 */
export function useKeyedState<Value>(key: unknown, create: () => Value): Value {
  const [current, setCurrent] = useState(() => ({ key, value: create() }));
  if (Object.is(current.key, key)) return current.value;
  // React allows setting the state during a render. It then renders the component again
  // immediately.
  const next = { key, value: create() };
  setCurrent(next);
  return next.value;
}

/**
 * Loads the chat again when the message database is ready, and when the chat gets its server
 * conversation. Returns a function that removes the event listeners.
 */
function reloadWhenDataIsReady(chat: OpenChat): () => void {
  const stopDatabaseEvent = listenToEvent(EVENTS.KV_MIGRATION_COMPLETED, () => void loadChat(chat));
  const stopConversationEvent = listenToEvent(EVENTS.BIND_CID_READY, () => {
    const cid = getCidByChatId(chat.chatId);
    if (cid && cid !== chat.history.conversationId) void loadChat(chat);
  });
  return () => {
    stopDatabaseEvent();
    stopConversationEvent();
  };
}

/**
 * Opens a chat while its screen is mounted, and keeps it in sync with the device and the server.
 * The chat is loaded when it opens, and again in these cases:
 * - The message database is ready, or the chat gets its server conversation.
 * - A screen above with the same chat closes.
 * - The role or the user has a new name, which must also appear in quoted messages.
 *
 * `loadChat` can be called at any time, since each call cancels the previous one.
 */
export function useChatState(
  chatId: string,
  targetId?: string,
): { chat: OpenChat; view: ChatViewState; isOnline: boolean } {
  const chat = useKeyedState(`${chatId} ${targetId ?? ''}`, () => new OpenChat(chatId, targetId));
  const view = useSyncExternalStore(chat.subscribe, chat.getView, chat.getView);

  // A layout effect runs before all other effects, so the messages load before any requests are
  // sent.
  useLayoutEffect(() => {
    chat.open();
    void loadChat(chat);
    const stopReloading = reloadWhenDataIsReady(chat);
    const stopBlockedMessages = listenForMessagesOfBlockingRole(chat);
    return () => {
      stopReloading();
      stopBlockedMessages();
      // If a screen below shows the same chat, copy the changes that were made on this screen to
      // the screen below.
      const uncovered = chat.close();
      if (!uncovered?.isOnScreen()) return;
      uncovered.takeChangesFrom(chat);
      void loadChat(uncovered);
    };
  }, [chat]);

  const { isOnline } = useChatSync(chat, !view.isInitialLoading);

  const { name, serverId } = useContact(chatId).contact ?? {};
  const { profile } = useProfile();
  useEffect(() => {
    // Quoted messages contain the names of the role and the user. The names are inserted when the
    // messages are fetched, so fetch the messages again after a name has changed. Before the first
    // load, `conversationId` is not set, so this effect does nothing.
    if (chat.history.conversationId) void loadChat(chat);
  }, [chat, name, serverId, profile.name, profile.id]);

  return { chat, view, isOnline };
}
