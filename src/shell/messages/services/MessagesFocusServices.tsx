import { useFocusEffect } from 'expo-router';
import { useEffect } from 'react';
import { reconcileAllContactsPending } from '@/ai';
import { sensorTrack } from '@/core/analytics';
import { EVENTS, listen } from '@/core/events';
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
 * Work that the list of chats does whenever it gets the focus. Renders the progress of the
 * migration above the list, for testers only.
 */
export function MessagesFocusServices() {
  useFocusEffect(trackView);
  useFocusEffect(reconcilePayments);
  // After a start, the database opens later than this screen. Update the payments again at that
  // time.
  useEffect(() => listen(EVENTS.KV_MIGRATION_COMPLETED, reconcilePayments), []);
  useSpareChat();
  return <MigrationManager />;
}
