import { useFocusEffect } from 'expo-router';
import { atom } from 'jotai';
import { useCallback, useLayoutEffect, useMemo } from 'react';
import { atomStore, unreadDividerCountAtom, useAtomValue } from '@/core/state';
import type { LocalMessage } from '@/model';
import { markOpenChatAsRead } from '@/roles/unread';
import { resolveUnreadDividerMessageId } from './unreadDivider';

const removeDivider = (chatId: string): void =>
  atomStore.set(unreadDividerCountAtom, ({ [chatId]: _, ...others }) => others);

interface UnreadMessages {
  count: number;
  /** Missing if it is not known which of the messages is the first unread one. */
  firstMessageId?: string;
}

/** Returns which messages of the open chat are below the divider. */
function useUnreadMessages(chatId: string): UnreadMessages | undefined {
  // Subscribe only to this chat, so that the screen does not re-render for changes in other chats.
  const chatAtom = useMemo(() => atom((get) => get(unreadDividerCountAtom)[chatId]), [chatId]);
  return useAtomValue(chatAtom);
}

/**
 * Returns a function that finds the id of the first unread message. Once the message is loaded, the
 * function caches its id. The search counts back from the newest message, so after new messages, it
 * could find a later message.
 */
function createFirstUnreadFinder({ count: unreadCount, firstMessageId }: UnreadMessages) {
  let finalId: string | undefined;
  return (messages: readonly LocalMessage[]): string | undefined => {
    if (finalId) return finalId;
    const found = resolveUnreadDividerMessageId({ messages, unreadCount, firstMessageId });
    if (found.isFinal) finalId = found.id;
    return found.id;
  };
}

/**
 * Marks a chat as read when it opens. Until the chat loses focus, returns the id of the first
 * message that was unread.
 */
export function useUnreadDivider(
  chatId: string,
  messages: readonly LocalMessage[],
): string | undefined {
  // Usually, `openChat` has already marked the chat as read. This effect is for chats that were
  // opened in another way, such as by a link.
  useLayoutEffect(() => markOpenChatAsRead(chatId), [chatId]);
  useFocusEffect(useCallback(() => () => removeDivider(chatId), [chatId]));

  const unread = useUnreadMessages(chatId);
  const findFirstUnread = useMemo(() => unread && createFirstUnreadFinder(unread), [unread]);
  return useMemo(() => findFirstUnread?.(messages), [findFirstUnread, messages]);
}
