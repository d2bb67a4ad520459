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

/**
 * Marks a chat as read when it opens. Returns which messages were unread until then, or undefined
 * after the chat has lost focus.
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
  const newMessagesAtom = useMemo(
    () => atom((get) => get(unreadDividerCountAtom)[chatId]),
    [chatId],
  );
  return useAtomValue(newMessagesAtom);
}

/**
 * Returns the id of the first unread message, above which a divider is shown. Opening the chat
 * clears its unread count, but the divider stays until the chat loses focus.
 */
export function useUnreadDivider(
  chatId: string,
  messages: readonly LocalMessage[],
): string | undefined {
  const newMessages = useUnreadSummaryWhenChatOpened(chatId);
  /**
   * The final position of the divider, so that messages that arrive later do not move the divider.
   */
  const [final, setFinal] = useState<{ newMessages?: UnreadMessagesSummary; messageId?: string }>(
    {},
  );
  // Ignore the stored position if it is from an earlier visit to the chat. Each visit has its own
  // `newMessages` object.
  const finalId = final.newMessages === newMessages ? final.messageId : undefined;

  const { id, isFinal } = useMemo(
    () =>
      resolveUnreadDividerMessageId({
        messages,
        unreadCount: newMessages?.count ?? 0,
        firstMessageId: newMessages?.firstMessageId,
        finalId,
      }),
    [messages, newMessages, finalId],
  );
  // Store the final position of the divider. This state change repeats the render only once,
  // because the search then returns `finalId`.
  if (isFinal && id !== finalId) setFinal({ newMessages, messageId: id });
  return id;
}
