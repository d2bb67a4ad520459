import { useNavigationContainerRef } from 'expo-router';
import { useEffect } from 'react';
import { initializeAccount } from '@/account/auth/initializeAccount';
import { openChatOfLatePhoto } from '@/chat/composer/actions/latePhoto';
import { listenForHandOvers } from '@/chat/session/handOvers/listenForHandOvers';
import { useUnsentTexts } from '@/chat/session/sending/unsentTexts';
import { CommunityJobWatcher } from '@/community/jobs/CommunityJobWatcher';
import { useAdjust } from '@/core/attribution';
import { runInBackground, setSentryNavigation } from '@/core/diagnostics';
// Sets the language of dates. Must run before a screen shows one.
import '@/core/i18n/dateLocale';
import { isWeb } from '@/platform/device';
import { useBackgroundMemorySync, useBindContactCid } from '@/roles';
import { watchSession } from '@/session';
import { trackContactsLoaded } from './contactsLoaded';
import { useBlockHardwareBack } from './useBlockHardwareBack';
import { useRestoreFocus } from './useRestoreFocus';
import { useTrackPages } from './useTrackPages';

/**
 * Saves the complete navigation state for the first page in the browser's history. The router
 * itself saves this state without the keys of the screens, so going back there would mount all
 * screens again.
 */
function useCompleteFirstHistoryEntry(): void {
  const navigation = useNavigationContainerRef();
  useEffect(() => {
    if (isWeb) navigation.resetRoot(navigation.getRootState());
  }, [navigation]);
}

/** Starts everything that runs until the app is closed, whichever screen is open. */
export function StartupTasks() {
  const navigation = useNavigationContainerRef();
  useEffect(() => {
    setSentryNavigation(navigation);
  }, [navigation]);
  useCompleteFirstHistoryEntry();
  useRestoreFocus();
  useEffect(trackContactsLoaded, []);
  useUnsentTexts();
  useEffect(listenForHandOvers, []);
  useEffect(() => {
    runInBackground(openChatOfLatePhoto(), { module: 'start', operation: 'openChatOfLatePhoto' });
  }, []);
  useTrackPages();
  useAdjust();
  useBlockHardwareBack();
  useBindContactCid();
  useBackgroundMemorySync();
  // Must be last: the effects above listen for the events of the sign-in check.
  useEffect(() => {
    watchSession();
    runInBackground(initializeAccount(), { module: 'start', operation: 'startAccount' });
  }, []);
  return <CommunityJobWatcher />;
}
