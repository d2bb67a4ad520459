import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { cancelBlockedFlows, reconcileAllContactsPending, useFixContactTransfer } from '@/ai';
import { readFirstPage } from '@/chat';
import { clearBackgroundMessageInterval } from '@/chat/background';
import { useGroupConversations } from '@/chat/group/records/useGroupConversations';
import { endGroupRounds } from '@/chat/group/rounds/cancelGroupRound';
import { forgetCallsOf } from '@/chat/session/handOvers/unrememberedCalls';
import { resetLegacyCustomBubbleStyleCache } from '@/chat/style/legacyBubbleStyle';
import { sensorTrack } from '@/core/analytics';
import { EVENTS, listen } from '@/core/events';
import { setFirstPageReader, useOfficialAnnouncementUnread } from '@/roles';
import { useCreatorProfile } from '@/roles/creators';
import { forgetOrdersOf } from '@/gift-shop/purchase/notedOrders';
import { forgetDraftPicture } from '@/moments/store/keepPicture';
import { forgetLastPost } from '@/moments/store/lastPost';
import { clearChatListStorage, endWithSession } from '@/session';
import { useLocalizedPreviews } from './localizedPreviews';
import { MigrationManager } from './MigrationManager';
import { useMsgWidgetReload } from './useMsgWidgetReload';
import { usePreviewsOfLeftChats } from './usePreviewsOfLeftChats';
import { useReplyModeReset } from './useReplyModeReset';
import { useSpareChat } from './useSpareChat';

function trackView(): void {
  sensorTrack.setPathname('/');
  sensorTrack.pageView();
}

setFirstPageReader(readFirstPage);
endWithSession({
  forgetBubbleStyles: resetLegacyCustomBubbleStyleCache,
  stopBackgroundMessages: clearBackgroundMessageInterval,
  cancelBlockedFlows,
  endGroupRounds,
  forgetDraftPicture,
  forgetLastPost,
  forgetCalls: forgetCallsOf,
  forgetGiftOrders: forgetOrdersOf,
});

/** What the list of chats needs beside itself. Testers see some of it above the list. */
export function MessagesServices() {
  useFocusEffect(trackView);
  useFocusEffect(useCallback(() => void reconcileAllContactsPending(), []));
  // The database opens after the list.
  useEffect(
    () => listen(EVENTS.KV_MIGRATION_COMPLETED, () => void reconcileAllContactsPending()),
    [],
  );
  useEffect(clearChatListStorage, []);
  useFixContactTransfer();
  useGroupConversations();
  useOfficialAnnouncementUnread();
  useReplyModeReset();
  useMsgWidgetReload();
  useLocalizedPreviews();
  usePreviewsOfLeftChats();
  useSpareChat();
  // Whether the user is a creator decides what stands on their own tab, which should not move.
  useCreatorProfile();
  return <MigrationManager />;
}
