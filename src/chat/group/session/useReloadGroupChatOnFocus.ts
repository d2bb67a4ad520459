import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef } from 'react';
import { consumeUnread, getUnreadCount } from '@/roles/unread';
import type { ChatController } from '../../session/ChatController';
import { loadChat } from '../../session/reading/loadChat';
import { reloadChat } from '../../session/reading/paging';
import { markGroupScreenVisible } from './activeGroupScreens';

/**
 * While the group's screen has the focus, new messages do not count as unread. Reloads the chat
 * when the screen gets the focus again, and after the chat was cleared.
 */
export function useReloadGroupChatOnFocus(
  groupId: string,
  chat: ChatController,
  clearMessagesTs = 0,
): void {
  /**
   * The chat whose screen had the focus last. If the same chat gets the focus again, its messages
   * may be outdated and are loaded again.
   */
  const focusedChat = useRef<ChatController>(undefined);

  useFocusEffect(
    useCallback(() => {
      const unregisterGroupScreen = markGroupScreenVisible(groupId);
      // Without new messages, do not call `consumeUnread`. It would remove the divider that still
      // shows where the last unread messages began.
      if (getUnreadCount(groupId) > 0) consumeUnread(groupId);
      if (focusedChat.current === chat) void reloadChat(chat);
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
