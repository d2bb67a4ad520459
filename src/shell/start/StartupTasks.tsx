import { useNavigationContainerRef } from 'expo-router';
import { useEffect } from 'react';
import { startAccount } from '@/account/auth/startAccount';
import { bringLatePhoto } from '@/chat/composer/actions/latePhoto';
import { followHandOvers } from '@/chat/session/handOvers/followHandOvers';
import { useWaitingTexts } from '@/chat/session/sending/waitingTexts';
import { CommunityJobWatcher } from '@/community/jobs/CommunityJobWatcher';
import { useAdjust } from '@/core/attribution';
import { setSentryNavigation } from '@/core/diagnostics';
// Sets the language of dates before a screen shows one.
import '@/core/i18n/dateLocale';
import { useBackgroundMemorySync, useBindContactCid } from '@/roles';
import { startSession } from '@/session';
import { watchContacts } from './contactsThere';
import { useBlockHardwareBack } from './useBlockHardwareBack';
import { useKeepFirstPage } from './useKeepFirstPage';
import { useReturnFocus } from './useReturnFocus';
import { useTrackPages } from './useTrackPages';

/** What runs for as long as the app does. It does not wait for the screens. */
export function StartupTasks() {
  const navigation = useNavigationContainerRef();
  useEffect(() => setSentryNavigation(navigation), [navigation]);
  useKeepFirstPage();
  useReturnFocus();
  useEffect(watchContacts, []);
  useWaitingTexts();
  useEffect(followHandOvers, []);
  useEffect(() => void bringLatePhoto(), []);
  useTrackPages();
  useAdjust();
  useBlockHardwareBack();
  useBindContactCid();
  useBackgroundMemorySync();
  // Last, because the others wait for what the check finds out.
  useEffect(() => {
    startSession();
    void startAccount();
  }, []);
  return <CommunityJobWatcher />;
}
