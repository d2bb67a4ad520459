import { useFocusEffect } from 'expo-router';
import { useCallback, useRef } from 'react';
import { markOpenChatAsRead } from '@/roles/unread';
import type { ChatController } from '../../session/ChatController';
import { reloadChat } from '../../session/reading/loadNewer';
import { markGroupScreenVisible } from './activeGroupScreens';

/**
 * Loads the messages that have arrived while another screen covered the chat. While the group's
 * screen has the focus, new messages do not count as unread.
 */
export function useRefreshGroupOnFocus(groupId: string, chat: ChatController): void {
  /**
   * The chat that had the focus last. A new chat loads its messages itself, so do not reload the
   * chat when it gets the focus for the first time.
   */
  const focusedChat = useRef<ChatController>(undefined);

  useFocusEffect(
    useCallback(() => {
      const unregisterGroupScreen = markGroupScreenVisible(groupId);
      markOpenChatAsRead(groupId);
      if (focusedChat.current === chat) void reloadChat(chat);
      focusedChat.current = chat;
      return unregisterGroupScreen;
    }, [groupId, chat]),
  );
}
