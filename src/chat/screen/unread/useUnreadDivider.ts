import { useFocusEffect } from 'expo-router';
import { atom } from 'jotai';
import { useCallback, useLayoutEffect, useMemo, useState } from 'react';
import { store, unreadDividerCountAtom, useAtomValue } from '@/core/state';
import type { LocalMessage } from '@/model';
import { consumeUnread, getUnreadCount } from '@/roles/unread';
import { resolveUnreadDividerMessageId } from './unreadDivider';

interface Frozen {
  chatId: string;
  count: number;
  id?: string;
}

/**
 * The message above which the unread ones begin. Opening the chat clears its badge in the list;
 * the divider stays until the chat loses the focus.
 */
export function useUnreadDivider(
  chatId: string,
  messages: readonly LocalMessage[],
): string | undefined {
  const [frozen, setFrozen] = useState<Frozen>();
  // The screen that is kept ready for the next chat is not drawn for the entries of others.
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
        setFrozen(undefined);
        store.set(unreadDividerCountAtom, ({ [chatId]: _, ...others }) => others);
      },
      [chatId],
    ),
  );

  const isSameCount = frozen?.chatId === chatId && frozen.count === count;
  const knownId = isSameCount ? frozen.id : undefined;
  const { id, frozenId } = useMemo(
    () =>
      resolveUnreadDividerMessageId({
        messages,
        unreadCount: count,
        firstMessageId,
        frozenId: knownId,
      }),
    [messages, count, firstMessageId, knownId],
  );
  if (!isSameCount || frozenId !== knownId) setFrozen({ chatId, count, id: frozenId });
  return id;
}
