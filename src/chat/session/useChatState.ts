import { useEffect, useLayoutEffect, useMemo, useSyncExternalStore } from 'react';
import { EVENTS, listenToEvent } from '@/core/events';
import { useProfile } from '@/core/profile';
import { getCidByChatId } from '@/core/state';
import type { LocalMessage } from '@/model';
import { useContact } from '@/roles/contacts';
import { OpenChat } from './OpenChat';
import { loadChat } from './reading/loadChat';
import { useChatSync } from './reading/useChatSync';
import { listenForBlockedMessages } from './replies/blockedMessages';
import type { ChatView } from './types';

/**
 * Updates a chat screen after a second screen of the same chat, which covered it, has closed.
 * Copies all changes that were made on the closed screen: added, changed and deleted messages.
 */
function updateUncoveredChat(chat: OpenChat, above: OpenChat): void {
  if (!chat.isOnScreen()) return;
  const { messages, unreadMessageIds, stalledIds, hasNewer } = chat.getView();
  const seen = above.getView();
  above.deletedIds.forEach((id) => chat.deletedIds.add(id));
  const isKept = (id: string) => !chat.deletedIds.has(id);
  const join = (ids: string[], others: string[]) =>
    [...new Set([...ids, ...others])].filter(isKept);

  // Copy only messages in the time range that this screen shows. Other messages are loaded when the
  // user scrolls to them.
  const from = messages[0]?.createdAt ?? Infinity;
  const to = hasNewer ? (messages.at(-1)?.createdAt ?? 0) : Infinity;
  const isBetween = ({ createdAt }: LocalMessage) => createdAt >= from && createdAt <= to;
  // If both screens have the same message, use the copy from the upper screen, which is newer.
  const known = [...messages, ...seen.messages.filter(isBetween)];
  const byId = new Map(known.map((message) => [message.id, message]));
  chat.setMessages([...byId.values()].filter(({ id }) => isKept(id)));
  chat.change({
    unreadMessageIds: join(unreadMessageIds, seen.unreadMessageIds),
    stalledIds: join(stalledIds, seen.stalledIds),
  });
  void loadChat(chat);
}

/**
 * Opens a chat while its screen is mounted, and keeps it in sync with the device and the server.
 */
export function useChatState(
  chatId: string,
  targetId?: string,
): { chat: OpenChat; view: ChatView; isOnline: boolean } {
  const chat = useMemo(() => new OpenChat(chatId, targetId), [chatId, targetId]);
  const view = useSyncExternalStore(chat.subscribe, chat.getView, chat.getView);

  // A layout effect runs before all other effects, so the messages load before any requests are
  // sent.
  useLayoutEffect(() => {
    chat.open();
    void loadChat(chat);
    const stopListening = [
      listenToEvent(EVENTS.BIND_CID_READY, () => {
        const cid = getCidByChatId(chat.chatId);
        if (cid && cid !== chat.shownConversationId) void loadChat(chat);
      }),
      listenToEvent(EVENTS.KV_MIGRATION_COMPLETED, () => void loadChat(chat)),
      listenForBlockedMessages(chat),
    ];
    return () => {
      stopListening.forEach((stop) => stop());
      const uncovered = chat.close();
      if (uncovered) updateUncoveredChat(uncovered, chat);
    };
  }, [chat]);

  const { isOnline } = useChatSync(chat, !view.isInitialLoading);

  const { name, serverId } = useContact(chatId).contact ?? {};
  const { profile } = useProfile();
  useEffect(() => {
    // Quotes contain names, which are inserted when the messages are fetched. So fetch the messages
    // again after a name has changed.
    if (chat.shownConversationId) void loadChat(chat);
  }, [chat, name, serverId, profile.name, profile.id]);

  return { chat, view, isOnline };
}
