import { useNavigationContainerRef } from 'expo-router';
import { useEffect } from 'react';
import { checkAuth } from '@/account';
import { useWaitingTexts } from '@/chat';
import { useAdjust } from '@/core/attribution';
import { setSentryNavigation } from '@/core/diagnostics';
import { useBackgroundMemorySync, useBindContactCid } from '@/roles';
import { startSession } from '@/session';
import { useDatabaseInit } from '@/store';
import { AlertHost, Toaster } from '@/ui/kit';
import { loadFonts } from './loadFonts';
import { OpenElsewhere } from './OpenElsewhere';
import { useBlockHardwareBack } from './useBlockHardwareBack';
import { useKeepFirstPage } from './useKeepFirstPage';
import { useReturnFocus } from './useReturnFocus';
import { useTrackPages } from './useTrackPages';

/** What runs for as long as the app does, and what shows above every screen. */
export function StartupTasks() {
  const navigation = useNavigationContainerRef();
  useEffect(() => setSentryNavigation(navigation), [navigation]);
  useKeepFirstPage();
  useReturnFocus();

  const { isOpenElsewhere } = useDatabaseInit();
  useWaitingTexts();
  useTrackPages();
  useAdjust();
  useBlockHardwareBack();
  useBindContactCid();
  useBackgroundMemorySync();
  // Last, because the others wait for what the check finds out.
  useEffect(() => {
    void loadFonts();
    startSession();
    void checkAuth({ skipMigrate: true });
  }, []);

  return (
    <>
      <Toaster />
      <AlertHost />
      {isOpenElsewhere ? <OpenElsewhere /> : null}
    </>
  );
}
