import { useFocusEffect } from 'expo-router';
import { useEffect } from 'react';
import { readFirstPage } from '@/chat';
import { sensorTrack } from '@/core/analytics';
import { setFirstPageReader } from '@/roles';
import { clearChatListStorage } from '@/session';
import { useLocalizedPreviews } from './localizedPreviews';
import { MigrationManager } from './MigrationManager';
import { useMsgWidgetReload } from './useMsgWidgetReload';
import { useReplyModeReset } from './useReplyModeReset';
import { useSpareChat } from './useSpareChat';

function trackView(): void {
  sensorTrack.setPathname('/');
  sensorTrack.pageView();
}

setFirstPageReader(readFirstPage);

/** What runs for as long as a user is signed in. Testers see some of it above the list. */
export function MessagesServices() {
  useFocusEffect(trackView);
  useEffect(clearChatListStorage, []);
  useReplyModeReset();
  useMsgWidgetReload();
  useLocalizedPreviews();
  useSpareChat();
  return <MigrationManager />;
}
