import { useFocusEffect } from 'expo-router';
import { atom } from 'jotai';
import { useCallback, useLayoutEffect, useMemo, useState } from 'react';
import { store, unreadDividerCountAtom, useAtomValue } from '@/core/state';
import type { LocalMessage } from '@/model';
import { consumeUnread, getUnreadCount } from '@/roles/unread';
import { resolveUnreadDividerMessageId } from './unreadDivider';

interface NewMessages {
  count: number;
  /** Id of the first new message, if it is known. */
  firstMessageId?: string;
}

/**
 * Marks a chat as read when it opens, and returns the messages that were unread until then. Returns
 * the same object until the chat loses focus, and undefined after that.
 */
function useNewMessages(chatId: string): NewMessages | undefined {
  useLayoutEffect(() => {
    // Moves the unread count to `unreadDividerCountAtom`.
    if (getUnreadCount(chatId) > 0) consumeUnread(chatId);
  }, [chatId]);
  useFocusEffect(
    useCallback(
      () => () => {
        store.set(unreadDividerCountAtom, ({ [chatId]: _, ...others }) => others);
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
  const newMessages = useNewMessages(chatId);
  /**
   * The message above which the divider stays, once all new messages are loaded. Without this state,
   * each further message would move the divider, because the search counts back from the last one.
   */
  const [final, setFinal] = useState<{ newMessages?: NewMessages; messageId?: string }>({});
  // Ignore the message that was found when the chat was open before.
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
  // React repeats the render immediately. The search then returns `finalId`, so this runs only once.
  if (isFinal && id !== finalId) setFinal({ newMessages, messageId: id });
  return id;
}
