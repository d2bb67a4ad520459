import { useEffect } from 'react';
import { cancelBlockedFlows, useFixContactTransfer } from '@/ai';
import { readFirstPage } from '@/chat';
import { clearBackgroundMessageInterval } from '@/chat/background';
import { useGroupConversations } from '@/chat/group/records/useGroupConversations';
import { removeCallsOfUser } from '@/chat/session/handOvers/callsWithoutMemory';
import { resetLegacyCustomBubbleStyleCache } from '@/chat/style/legacyBubbleStyle';
import { setFirstPageReader, useOfficialAnnouncementUnread } from '@/roles';
import { useCreatorProfile } from '@/roles/creators';
import { useUnread } from '@/roles/unread/useUnread';
import { forgetOrdersOf } from '@/gift-shop/purchase/notedOrders';
import { forgetDraftPicture } from '@/moments/store/keepPicture';
import { forgetLastPost } from '@/moments/store/lastPost';
import { clearChatListStorage, registerSessionEndHandlers } from '@/session';
import { useTabBarBadge } from '../../tabs/useTabBarBadge';
import { useLocalizedPreviews } from './localizedPreviews';
import { useMsgWidgetReload } from './useMsgWidgetReload';
import { usePreviewsOfLeftChats } from './usePreviewsOfLeftChats';
import { useReplyModeReset } from './useReplyModeReset';

setFirstPageReader(readFirstPage);
registerSessionEndHandlers({
  deleteBubbleStyles: resetLegacyCustomBubbleStyleCache,
  stopBackgroundMessages: clearBackgroundMessageInterval,
  cancelBlockedFlows,
  deleteDraftImage: forgetDraftPicture,
  deleteLastPost: forgetLastPost,
  deletePendingCalls: removeCallsOfUser,
  deleteGiftOrders: forgetOrdersOf,
});

/** What keeps the chats in step with the server and with each other, whichever screen is open. */
export function MessagesServices() {
  useTabBarBadge(useUnread().getTotalUnread());
  useEffect(clearChatListStorage, []);
  useFixContactTransfer();
  useGroupConversations();
  useOfficialAnnouncementUnread();
  useReplyModeReset();
  useMsgWidgetReload();
  useLocalizedPreviews();
  usePreviewsOfLeftChats();
  // Whether the user is a creator decides what stands on their own tab, which should not move.
  useCreatorProfile();
  return null;
}
