import { useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { EVENTS, listenToEvent } from '@/core/events';
import { useProfile } from '@/core/profile';
import { getCidByChatId } from '@/core/state';
import { useContact } from '@/roles/contacts';
import { OpenChat } from './OpenChat';
import { loadChat } from './reading/loadChat';
import { useChatSync } from './reading/useChatSync';
import { listenForBlockedMessages } from './replies/blockedMessages';
import type { ChatView } from './types';

/**
 * Returns the result of `create`, which is called again only if `key` changes. Unlike `useMemo`,
 * React never discards the result, so use this hook for objects that hold state.
 */
export function useKeyedState<Value>(key: unknown, create: () => Value): Value {
  const [current, setCurrent] = useState(() => ({ key, value: create() }));
  if (Object.is(current.key, key)) return current.value;
  // Setting the state during a render makes React render the component again immediately.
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
 */
export function useChatState(
  chatId: string,
  targetId?: string,
): { chat: OpenChat; view: ChatView; isOnline: boolean } {
  const chat = useKeyedState(`${chatId} ${targetId}`, () => new OpenChat(chatId, targetId));
  const view = useSyncExternalStore(chat.subscribe, chat.getView, chat.getView);

  // A layout effect runs before all other effects, so the messages load before any requests are
  // sent.
  useLayoutEffect(() => {
    chat.open();
    void loadChat(chat);
    const stopReloading = reloadWhenDataIsReady(chat);
    const stopBlockedMessages = listenForBlockedMessages(chat);
    return () => {
      stopReloading();
      stopBlockedMessages();
      // If a screen below shows the same chat, copy the changes of this screen to that one.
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
    // Quotes contain names, which are inserted when the messages are fetched. So fetch the messages
    // again after a name has changed. When the chat opens, `conversationId` is not set yet, so this
    // effect does nothing.
    if (chat.history.conversationId) void loadChat(chat);
  }, [chat, name, serverId, profile.name, profile.id]);

  return { chat, view, isOnline };
}
