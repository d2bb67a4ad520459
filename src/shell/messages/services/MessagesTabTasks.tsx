import { useFocusEffect } from 'expo-router';
import { useEffect } from 'react';
import { reconcileAllContactsPending } from '@/ai';
import { sensorTrack } from '@/core/analytics';
import { EVENTS, listenToEvent } from '@/core/events';
import { MigrationManager } from './MigrationManager';
import { usePreloadSpareChatScreen } from './usePreloadSpareChatScreen';

function trackChatListView(): void {
  sensorTrack.setPathname('/');
  sensorTrack.pageView();
}

/**
 * Checks in the stored messages which transfers and red packets (gifts of money) the user has not
 * accepted yet. The chat list marks them as pending.
 */
function updatePendingPayments(): void {
  // Never rejects: failures are logged.
  void reconcileAllContactsPending();
}

/**
 * Runs tasks each time the chat list gets the focus. For testers, also renders the progress of the
 * chat migration above the list.
 */
export function MessagesTabTasks() {
  useFocusEffect(trackChatListView);
  useFocusEffect(updatePendingPayments);
  // When the app starts, this screen opens before the database. So update the payments again when
  // the database is open.
  useEffect(() => listenToEvent(EVENTS.KV_MIGRATION_COMPLETED, updatePendingPayments), []);
  usePreloadSpareChatScreen();
  return <MigrationManager />;
}
