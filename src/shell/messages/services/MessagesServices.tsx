import { useEffect } from 'react';
import { cancelBlockedFlows, useFixContactTransfer } from '@/ai';
import { preloadFirstPage } from '@/chat';
import { clearBackgroundMessageInterval } from '@/chat/background';
import { useGroupConversations } from '@/chat/group/records/useGroupConversations';
import { removeCallsOfUser } from '@/chat/session/handOvers/callsWithoutMemory';
import { resetLegacyCustomBubbleStyleCache } from '@/chat/style/legacyBubbleStyle';
import { configAtom, useAtom } from '@/core/state';
import { deletePendingOrdersOfUser } from '@/gift-shop/purchase/pendingOrders';
import { deleteDraftImage } from '@/moments/store/momentImages';
import { deleteLastPostCopy } from '@/moments/store/lastPost';
import { setFirstPageReader, useOfficialAnnouncementUnread } from '@/roles';
import { useCreatorProfile } from '@/roles/creators';
import { useUnread } from '@/roles/unread/useUnread';
import { clearChatListStorage, registerSessionEndHandlers } from '@/session';
import { useTabBarBadge } from '../../tabs/useTabBarBadge';
import { useLocalizedPreviews } from './useLocalizedPreviews';
import { useMsgWidgetReload } from './useMsgWidgetReload';
import { useMissedPreviews } from './useMissedPreviews';

setFirstPageReader(preloadFirstPage);
registerSessionEndHandlers({
  deleteBubbleStyles: resetLegacyCustomBubbleStyleCache,
  stopBackgroundMessages: clearBackgroundMessageInterval,
  cancelBlockedFlows,
  deleteDraftImage: deleteDraftImage,
  deleteLastPost: deleteLastPostCopy,
  deletePendingCalls: removeCallsOfUser,
  deleteGiftOrders: deletePendingOrdersOfUser,
});

/**
 * Resets the reply mode that earlier app versions have stored, because roles now always reply
 * immediately.
 */
function useReplyModeReset(): void {
  const [{ replyMode }, setConfig] = useAtom(configAtom);
  useEffect(() => {
    if (replyMode === 'immediately') return;
    setConfig((config) => ({ ...config, replyMode: 'immediately', waitTime: 3 }));
  }, [replyMode, setConfig]);
}

/** Services that keep the chats up to date on every screen. */
export function MessagesServices() {
  useTabBarBadge(useUnread().getTotalUnread());
  useEffect(clearChatListStorage, []);
  useFixContactTransfer();
  useGroupConversations();
  useOfficialAnnouncementUnread();
  useReplyModeReset();
  useMsgWidgetReload();
  useLocalizedPreviews();
  useMissedPreviews();
  // The Me tab has more content for creators. Fetch the profile early, so that the tab's layout
  // does not change later.
  useCreatorProfile();
  return null;
}
