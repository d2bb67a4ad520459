import { useFocusEffect } from 'expo-router';
import { atom } from 'jotai';
import { useCallback, useLayoutEffect, useMemo, useState } from 'react';
import { atomStore, unreadDividerCountAtom, useAtomValue } from '@/core/state';
import type { LocalMessage } from '@/model';
import { consumeUnread, getUnreadCount } from '@/roles/unread';
import { resolveUnreadDividerMessageId } from './unreadDivider';

interface UnreadMessagesSummary {
  count: number;
  /** Id of the first new message, if it is known. */
  firstMessageId?: string;
}

interface FixedDividerPosition {
  unread?: UnreadMessagesSummary;
  messageId?: string;
}

/**
 * Marks a chat as read when it opens. Returns which messages were unread before, so that the chat
 * can show a divider above them. Returns undefined after the chat has lost focus.
 */
function useUnreadSummaryWhenChatOpened(chatId: string): UnreadMessagesSummary | undefined {
  useLayoutEffect(() => {
    // `consumeUnread` clears the unread count, but first copies it to `unreadDividerCountAtom`.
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
  const unreadSummaryAtom = useMemo(
    () => atom((get) => get(unreadDividerCountAtom)[chatId]),
    [chatId],
  );
  return useAtomValue(unreadSummaryAtom);
}

/**
 * Returns the id of the first unread message, above which a divider is shown. Opening the chat
 * clears its unread count, but the divider stays until the chat loses focus.
 */
export function useUnreadDivider(
  chatId: string,
  messages: readonly LocalMessage[],
): string | undefined {
  const unread = useUnreadSummaryWhenChatOpened(chatId);
  /**
   * The position of the divider, which stays the same until the user leaves the chat, even if more
   * messages arrive. On the next visit, `unread` is another object, so the old position is ignored.
   */
  const [final, setFinal] = useState<FixedDividerPosition>();
  const isFromThisVisit = final?.unread === unread;
  const finalId = isFromThisVisit ? final?.messageId : undefined;

  const { id, isFinal } = useMemo(
    () =>
      resolveUnreadDividerMessageId({
        messages,
        unreadCount: unread?.count ?? 0,
        firstMessageId: unread?.firstMessageId,
        finalId,
      }),
    [messages, unread, finalId],
  );
  // Calling `setFinal` during a render is safe: the next render gets the same `id`, and does not
  // call `setFinal` again.
  if (isFinal && id !== finalId) setFinal({ unread, messageId: id });
  return id;
}
