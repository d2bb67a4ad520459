import { useFocusEffect } from 'expo-router';
import { useEffect } from 'react';
import { reconcileAllContactsPending } from '@/ai';
import { sensorTrack } from '@/core/analytics';
import { onMessageDatabaseReady } from '@/core/events';
import { MigrationManager } from './MigrationManager';
import { usePrerenderChatScreen } from './usePrerenderChatScreen';

function trackChatListView(): void {
  sensorTrack.setPathname('/');
  sensorTrack.pageView();
}

/**
 * Checks whether the transfers and red packets (gifts of money) that the chat list marks as pending
 * are still pending.
 */
function updatePendingPayments(): void {
  // No `catch` is necessary, because this function logs all failures itself.
  void reconcileAllContactsPending();
}

/**
 * Runs tasks each time the chat list gets the focus. For testers, also renders the progress of the
 * chat migration above the list.
 */
export function MessagesTabBackgroundTasks() {
  useFocusEffect(trackChatListView);
  useFocusEffect(updatePendingPayments);
  // When the app starts, the chat list gets focus before the database is open. So update the
  // pending payments again when the database is ready.
  useEffect(() => onMessageDatabaseReady(updatePendingPayments), []);
  usePrerenderChatScreen();
  return <MigrationManager />;
}
