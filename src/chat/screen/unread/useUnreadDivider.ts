import { useFocusEffect } from 'expo-router';
import { atom } from 'jotai';
import { useCallback, useLayoutEffect, useMemo, useState } from 'react';
import { store, unreadDividerCountAtom, useAtomValue } from '@/core/state';
import type { LocalMessage } from '@/model';
import { consumeUnread, getUnreadCount } from '@/roles/unread';
import { resolveUnreadDividerMessageId } from './unreadDivider';

interface FixedDivider {
  chatId: string;
  count: number;
  id?: string;
}

/**
 * Returns the id of the first unread message, above which a divider is shown. Opening the chat
 * clears its unread count, but the divider stays until the chat loses focus.
 */
export function useUnreadDivider(
  chatId: string,
  messages: readonly LocalMessage[],
): string | undefined {
  const [fixedDivider, setFixedDivider] = useState<FixedDivider>();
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
        setFixedDivider(undefined);
        store.set(unreadDividerCountAtom, ({ [chatId]: _, ...others }) => others);
      },
      [chatId],
    ),
  );

  const isSameCount = fixedDivider?.chatId === chatId && fixedDivider.count === count;
  const knownFixedId = isSameCount ? fixedDivider.id : undefined;
  const { id, fixedId } = useMemo(
    () =>
      resolveUnreadDividerMessageId({
        messages,
        unreadCount: count,
        firstMessageId,
        fixedId: knownFixedId,
      }),
    [messages, count, firstMessageId, knownFixedId],
  );
  if (!isSameCount || fixedId !== knownFixedId) setFixedDivider({ chatId, count, id: fixedId });
  return id;
}
