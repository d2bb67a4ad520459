import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef } from 'react';
import { consumeUnread, getUnreadCount } from '@/roles/unread';
import type { OpenChat } from '../../session/OpenChat';
import { loadChat } from '../../session/reading/loadChat';
import { loadNewer } from '../../session/reading/paging';
import { showGroupScreen } from './activeGroupScreens';

/** Shows what other screens have done to the chat, also below the message that it was opened at. */
async function refresh(chat: OpenChat): Promise<void> {
  await loadChat(chat);
  if (!chat.isOnScreen() || !chat.newestLoadedId || chat.getView().hasNewer) return;
  chat.change({ hasNewer: true });
  await loadNewer(chat);
}

/** Notes that the user sees the group, and shows what is new since they last did. */
export function useGroupFocus(groupId: string, chat: OpenChat, clearMessagesTs = 0): void {
  const seen = useRef<OpenChat>(undefined);

  useFocusEffect(
    useCallback(() => {
      const leave = showGroupScreen(groupId);
      // The opening has done it already, and a second time would take the divider away.
      if (getUnreadCount(groupId) > 0) consumeUnread(groupId);
      if (seen.current === chat) void refresh(chat);
      seen.current = chat;
      return leave;
    }, [groupId, chat]),
  );

  const knownClear = useRef(clearMessagesTs);
  useEffect(() => {
    if (clearMessagesTs && clearMessagesTs !== knownClear.current) void loadChat(chat);
    knownClear.current = clearMessagesTs;
  }, [chat, clearMessagesTs]);
}
