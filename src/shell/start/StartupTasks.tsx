import { useNavigationContainerRef } from 'expo-router';
import { useEffect } from 'react';
import { startAccount } from '@/account/auth/startAccount';
import { openChatOfLatePhoto } from '@/chat/composer/actions/latePhoto';
import { listenForHandOvers } from '@/chat/session/handOvers/listenForHandOvers';
import { useUnsentTexts } from '@/chat/session/sending/unsentTexts';
import { CommunityJobWatcher } from '@/community/jobs/CommunityJobWatcher';
import { useAdjust } from '@/core/attribution';
import { setSentryNavigation } from '@/core/diagnostics';
// Sets the language of dates before a screen shows one.
import '@/core/i18n/dateLocale';
import { useBackgroundMemorySync, useBindContactCid } from '@/roles';
import { watchSession } from '@/session';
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
  useUnsentTexts();
  useEffect(listenForHandOvers, []);
  useEffect(() => void openChatOfLatePhoto(), []);
  useTrackPages();
  useAdjust();
  useBlockHardwareBack();
  useBindContactCid();
  useBackgroundMemorySync();
  // Last, because the others wait for what the check finds out.
  useEffect(() => {
    watchSession();
    void startAccount();
  }, []);
  return <CommunityJobWatcher />;
}
