import { useFocusEffect } from 'expo-router';
import { useEffect } from 'react';
import { reconcileAllContactsPending } from '@/ai';
import { sensorTrack } from '@/core/analytics';
import { EVENTS, listenToEvent } from '@/core/events';
import { MigrationManager } from './MigrationManager';
import { usePreloadSpareChat } from './usePreloadSpareChat';

function trackChatListView(): void {
  sensorTrack.setPathname('/');
  sensorTrack.pageView();
}

/**
 * Updates the pending transfers and red packets (gifts of money) of all roles from the stored
 * messages.
 */
function updatePendingPayments(): void {
  // Never rejects: failures are logged.
  void reconcileAllContactsPending();
}

/**
 * Runs tasks each time the chat list gets the focus. For testers, also renders the progress of the
 * chat migration above the list.
 */
export function MessagesFocusServices() {
  useFocusEffect(trackChatListView);
  useFocusEffect(updatePendingPayments);
  // After the app starts, the database opens later than this screen. So update the payments again
  // when the database opens.
  useEffect(() => listenToEvent(EVENTS.KV_MIGRATION_COMPLETED, updatePendingPayments), []);
  usePreloadSpareChat();
  return <MigrationManager />;
}
