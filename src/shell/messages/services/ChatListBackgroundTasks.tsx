import { useEffect } from 'react';
import { useFixContactTransfer } from '@/ai';
import { useGroupConversations } from '@/chat/group/records/useGroupConversations';
import { configAtom, DEFAULT_CHAT_CONFIG, useAtom } from '@/core/state';
import { useOfficialAnnouncementUnread } from '@/roles';
import { useCreatorProfile } from '@/roles/creators';
import { useUnread } from '@/roles/unread/useUnread';
import { clearChatListStorage } from '@/session';
import { useTabBarBadge } from '../../tabs/useTabBarBadge';
import { useUpdateChatPreviewTranslations } from './useUpdateChatPreviewTranslations';
import { useMsgWidgetReload } from './useMsgWidgetReload';
import { useUpdateChatPreviewsToLastMessage } from './useUpdateChatPreviewsToLastMessage';

function useDeleteLegacyChatList(): void {
  useEffect(() => {
    clearChatListStorage();
  }, []);
}

/**
 * Resets the reply mode that earlier app versions have stored, because the roles now always reply
 * immediately.
 */
function useResetReplyModeToDefault(): void {
  const [config, setConfig] = useAtom(configAtom);
  const needsReset = config.replyMode !== DEFAULT_CHAT_CONFIG.replyMode;
  useEffect(() => {
    if (!needsReset) return;
    const { replyMode, waitTime } = DEFAULT_CHAT_CONFIG;
    setConfig((current) => ({ ...current, replyMode, waitTime }));
  }, [needsReset, setConfig]);
}

/**
 * Services that keep the list of chats, the unread counts and the home-screen widget up to date. They
 * run on every screen.
 */
export function ChatListBackgroundTasks() {
  // Convert or delete what earlier app versions have stored.
  useDeleteLegacyChatList();
  useFixContactTransfer();
  useResetReplyModeToDefault();

  // Fetch groups and announcements, and keep the previews of all chats up to date.
  useGroupConversations();
  useOfficialAnnouncementUnread();
  useUpdateChatPreviewTranslations();
  useUpdateChatPreviewsToLastMessage();

  // Show unread messages outside of the list.
  useTabBarBadge(useUnread().getTotalUnread());
  useMsgWidgetReload();

  // The Me tab has more content for creators. Fetch the profile early, so that the tab's layout
  // does not change later.
  useCreatorProfile();
  return null;
}
