import { useFocusEffect } from 'expo-router';
import { useEffect } from 'react';
import { reconcileAllContactsPending } from '@/ai';
import { sensorTrack } from '@/core/analytics';
import { EVENTS, listenToEvent } from '@/core/events';
import { MigrationManager } from './MigrationManager';
import { useSpareChat } from './useSpareChat';

function trackView(): void {
  sensorTrack.setPathname('/');
  sensorTrack.pageView();
}

/**
 * Updates the pending transfers and red packets (gifts of money) of all roles from the stored
 * messages.
 */
function reconcilePayments(): void {
  // Never rejects: failures are logged.
  void reconcileAllContactsPending();
}

/**
 * Runs tasks each time the chat list gets the focus. For testers, also renders the progress of the
 * chat migration above the list.
 */
export function MessagesFocusServices() {
  useFocusEffect(trackView);
  useFocusEffect(reconcilePayments);
  // After the app starts, the database opens later than this screen. So update the payments again
  // when the database opens.
  useEffect(() => listenToEvent(EVENTS.KV_MIGRATION_COMPLETED, reconcilePayments), []);
  useSpareChat();
  return <MigrationManager />;
}
