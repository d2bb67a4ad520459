import { useFocusEffect } from 'expo-router';
import { atom } from 'jotai';
import { useCallback, useLayoutEffect, useMemo, useState } from 'react';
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
  const found = useMemo(() => {
    if (!unread) return undefined;
    const { count: unreadCount, firstMessageId } = unread;
    return resolveUnreadDividerMessageId({ messages, unreadCount, firstMessageId });
  }, [messages, unread]);
  // Once the first unread message is found, keep its id until `unread` changes. After new messages,
  // another search could find a later message, because it counts back from the end of the chat.
  const [kept, setKept] = useState<{ unread: UnreadMessages; messageId?: string }>();
  if (!unread || !found) return undefined;
  if (kept?.unread === unread) return kept.messageId;
  // React allows a component to set its own state while it renders, and then renders it again
  // before its children. If an effect set the state, the whole chat would render twice.
  if (found.isFinal) setKept({ unread, messageId: found.id });
  return found.id;
}
