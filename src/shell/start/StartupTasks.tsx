import { useNavigationContainerRef } from 'expo-router';
import { useEffect } from 'react';
import { restoreSignedInAccount } from '@/account/auth/restoreSignedInAccount';
import { openChatForPhotoPickedBeforeRestart } from '@/chat/composer/actions/recoveredPhoto';
import { startPostingGiftAndCallMessages } from '@/chat/session/posting/startPostingGiftAndCallMessages';
import { useUploadUnsentTexts } from '@/chat/session/sending/unsentTexts';
import { CommunityJobWatcher } from '@/community/jobs/CommunityJobWatcher';
import { useAdjust } from '@/core/attribution';
import { runInBackground, setSentryNavigation } from '@/core/diagnostics';
// Sets the language of dates. Must run before a screen shows a date.
import '@/core/i18n/dateLocale';
import { isWeb } from '@/platform/device';
import { useBackgroundMemorySync, useBindContactCid } from '@/roles';
import { startAccountSessionListeners } from '@/session';
import { trackWhetherContactsAreLoaded } from './contactsLoaded';
import { useBlockHardwareBack } from './useBlockHardwareBack';
import { useRestoreFocusInBrowsers } from './useRestoreFocusInBrowsers';
import { useTrackPages } from './useTrackPages';

/**
 * Makes the router save its navigation state for the page on which the app was opened. Otherwise,
 * going back to this page in the browser would mount all screens again.
 */
function useSaveNavigationInBrowserHistory(): void {
  const navigation = useNavigationContainerRef();
  useEffect(() => {
    if (isWeb) navigation.resetRoot(navigation.getRootState());
  }, [navigation]);
}

/** Starts all services that run on every screen until the app is closed. */
export function StartupTasks() {
  const navigation = useNavigationContainerRef();
  useEffect(() => {
    setSentryNavigation(navigation);
  }, [navigation]);
  useSaveNavigationInBrowserHistory();
  useRestoreFocusInBrowsers();
  useEffect(trackWhetherContactsAreLoaded, []);
  useUploadUnsentTexts();
  useEffect(startPostingGiftAndCallMessages, []);
  useEffect(() => {
    runInBackground(openChatForPhotoPickedBeforeRestart(), {
      module: 'start',
      operation: 'openChatOfLatePhoto',
    });
  }, []);
  useTrackPages();
  useAdjust();
  useBlockHardwareBack();
  useBindContactCid();
  useBackgroundMemorySync();
  // Keep this effect last, because `restoreSignedInAccount` emits events that the effects above
  // listen for.
  useEffect(() => {
    startAccountSessionListeners();
    runInBackground(restoreSignedInAccount(), { module: 'start', operation: 'startAccount' });
  }, []);
  return <CommunityJobWatcher />;
}
