import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { reconcileAllContactsPending } from '@/ai';
import { sensorTrack } from '@/core/analytics';
import { EVENTS, listen } from '@/core/events';
import { MigrationManager } from './MigrationManager';
import { useSpareChat } from './useSpareChat';

function trackView(): void {
  sensorTrack.setPathname('/');
  sensorTrack.pageView();
}

/** What the list of chats does each time it is looked at. Testers see some of it above the list. */
export function MessagesInView() {
  useFocusEffect(trackView);
  useFocusEffect(useCallback(() => void reconcileAllContactsPending(), []));
  // The database opens after the list.
  useEffect(
    () => listen(EVENTS.KV_MIGRATION_COMPLETED, () => void reconcileAllContactsPending()),
    [],
  );
  useSpareChat();
  return <MigrationManager />;
}
