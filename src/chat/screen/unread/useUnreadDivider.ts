import { useFocusEffect } from 'expo-router';
import { atom } from 'jotai';
import { useCallback, useLayoutEffect, useMemo, useState } from 'react';
import { store, unreadDividerCountAtom, useAtomValue } from '@/core/state';
import type { LocalMessage } from '@/model';
import { consumeUnread, getUnreadCount } from '@/roles/unread';
import { resolveUnreadDividerMessageId } from './unreadDivider';

/**
 * The final position of the divider: a message above which the divider stays. Only valid for this
 * chat and this number of unread messages.
 */
interface FinalDividerPosition {
  chatId: string;
  count: number;
  messageId?: string;
}

/**
 * Returns the id of the first unread message, above which a divider is shown. Opening the chat
 * clears its unread count, but the divider stays until the chat loses focus.
 */
export function useUnreadDivider(
  chatId: string,
  messages: readonly LocalMessage[],
): string | undefined {
  /** The message above which the divider stays. Undefined until all unread messages are loaded. */
  const [finalPosition, setFinalPosition] = useState<FinalDividerPosition>();
  // Subscribe only to the count of this chat, so that the screen does not re-render for other
  // chats.
  const entryAtom = useMemo(() => atom((get) => get(unreadDividerCountAtom)[chatId]), [chatId]);
  const entry = useAtomValue(entryAtom);
  const count = entry?.count ?? 0;
  const firstMessageId = entry?.firstMessageId;

  useLayoutEffect(() => {
    if (getUnreadCount(chatId) > 0) consumeUnread(chatId);
  }, [chatId]);

  useFocusEffect(
    useCallback(
      () => () => {
        setFinalPosition(undefined);
        store.set(unreadDividerCountAtom, ({ [chatId]: _, ...others }) => others);
      },
      [chatId],
    ),
  );

  const isValid = finalPosition?.chatId === chatId && finalPosition.count === count;
  const finalId = isValid ? finalPosition.messageId : undefined;
  const { id, isFinal } = useMemo(
    () => resolveUnreadDividerMessageId({ messages, unreadCount: count, firstMessageId, finalId }),
    [messages, count, firstMessageId, finalId],
  );
  // Store the final position. Otherwise each new message would move the divider, because the search
  // counts back from the newest message. This causes no render loop, because the next search
  // returns `finalId`.
  if (isFinal && id !== finalId) setFinalPosition({ chatId, count, messageId: id });
  return id;
}
