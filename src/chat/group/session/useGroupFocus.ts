import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef } from 'react';
import { consumeUnread, getUnreadCount } from '@/roles/unread';
import type { OpenChat } from '../../session/OpenChat';
import { loadChat } from '../../session/reading/loadChat';
import { loadNewer } from '../../session/reading/paging';
import { registerGroupScreen } from './activeGroupScreens';

/**
 * Reloads the chat, since another screen may have changed it. If the chat shows old messages, also
 * loads newer ones.
 */
async function refresh(chat: OpenChat): Promise<void> {
  await loadChat(chat);
  if (!chat.isOnScreen() || !chat.newestLoadedId || chat.getView().hasNewer) return;
  chat.change({ hasNewer: true });
  await loadNewer(chat);
}

/**
 * Keeps the group's unread count at zero while its screen has focus. Reloads the chat when the user
 * returns to it or has cleared it.
 */
export function useGroupFocus(groupId: string, chat: OpenChat, clearMessagesTs = 0): void {
  /** The chat that had focus last. A chat that gets focus for the first time needs no reload. */
  const focusedChat = useRef<OpenChat>(undefined);

  useFocusEffect(
    useCallback(() => {
      const unregisterGroupScreen = registerGroupScreen(groupId);
      // Call `consumeUnread` only if there are unread messages: a second call would remove the
      // divider above them.
      if (getUnreadCount(groupId) > 0) consumeUnread(groupId);
      if (focusedChat.current === chat) void refresh(chat);
      focusedChat.current = chat;
      return unregisterGroupScreen;
    }, [groupId, chat]),
  );

  const lastClearTime = useRef(clearMessagesTs);
  useEffect(() => {
    if (clearMessagesTs && clearMessagesTs !== lastClearTime.current) void loadChat(chat);
    lastClearTime.current = clearMessagesTs;
  }, [chat, clearMessagesTs]);
}
