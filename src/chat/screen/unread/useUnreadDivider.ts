import { useFocusEffect } from 'expo-router';
import { atom } from 'jotai';
import { useCallback, useEffect, useLayoutEffect, useMemo } from 'react';
import { atomStore, unreadDividerCountAtom, useAtomValue } from '@/core/state';
import type { LocalMessage } from '@/model';
import { consumeUnread, getUnreadCount } from '@/roles/unread';
import { resolveUnreadDividerMessageId } from './unreadDivider';

interface UnreadMessages {
  count: number;
  /** Missing if it is not known which of the messages is the first unread one. */
  firstMessageId?: string;
}

/**
 * Marks a chat as read when it opens. Returns which messages were unread before, or undefined if
 * there were none or the chat has lost focus since.
 *
 * Messages that arrive while another screen covers the chat are marked as read by
 * `useMarkChatAsReadOnFocus` and `useRefreshGroupOnFocus`.
 */
function useUnreadMessagesWhenChatOpened(chatId: string): UnreadMessages | undefined {
  useLayoutEffect(() => {
    // Usually, `openChat` has already called `consumeUnread`, which moves the unread count to
    // `unreadDividerCountAtom`. Do not call `consumeUnread` again then, because a second call would
    // remove the count from that atom.
    if (getUnreadCount(chatId) > 0) consumeUnread(chatId);
  }, [chatId]);
  useFocusEffect(
    useCallback(
      () => () => {
        atomStore.set(unreadDividerCountAtom, ({ [chatId]: _, ...others }) => others);
      },
      [chatId],
    ),
  );
  // Subscribe only to this chat, so that the screen does not re-render for changes in other chats.
  const unreadMessagesAtom = useMemo(
    () => atom((get) => get(unreadDividerCountAtom)[chatId]),
    [chatId],
  );
  return useAtomValue(unreadMessagesAtom);
}

/**
 * Returns the id of the first unread message, above which a divider is shown. The divider stays
 * there until the chat loses focus, even if more messages arrive.
 */
export function useUnreadDivider(
  chatId: string,
  messages: readonly LocalMessage[],
): string | undefined {
  const unread = useUnreadMessagesWhenChatOpened(chatId);
  const { id, isFinal } = useMemo(
    () =>
      resolveUnreadDividerMessageId({
        messages,
        unreadCount: unread?.count ?? 0,
        firstMessageId: unread?.firstMessageId,
      }),
    [messages, unread],
  );

  // Store the first unread message as soon as it is known. Otherwise, the next message would move
  // the divider, because the position is found by counting back from the end of the chat.
  useEffect(() => {
    if (!unread || unread.firstMessageId || !isFinal) return;
    atomStore.set(unreadDividerCountAtom, (all) =>
      all[chatId] === unread ? { ...all, [chatId]: { ...unread, firstMessageId: id } } : all,
    );
  }, [chatId, unread, id, isFinal]);
  return id;
}
