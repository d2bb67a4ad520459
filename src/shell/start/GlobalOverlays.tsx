import { useEffect } from 'react';
import { TascalRebindModal } from '@/account/rebind/TascalRebindModal';
import { SignOutOverlay } from '@/account/settings/SignOutOverlay';
import { CopilotProvider, useCopilotStart } from '@/ui/copilot';
import { AlertHost, Toaster } from '@/ui/kit';
import { NotchLogoOverlay } from '../notch/NotchLogoOverlay';
import { AppChangelogModal } from '../updates/AppChangelogModal';
import { UpdateAppModal } from '../updates/UpdateAppModal';
import { AndroidStatusBar } from './AndroidStatusBar';
import { loadFonts } from './loadFonts';

/** All components that are shown above the screens. Later components cover earlier ones. */
export function GlobalOverlays() {
  useEffect(() => {
    void loadFonts();
  }, []);
  return (
    <>
      <AndroidStatusBar />
      <CopilotProvider>
        <FirstRunGuide />
      </CopilotProvider>
      <NotchLogoOverlay />
      <Toaster />
      <AppChangelogModal />
      <UpdateAppModal />
      <TascalRebindModal />
      <SignOutOverlay />
      <AlertHost />
    </>
  );
}

function FirstRunGuide() {
  useCopilotStart();
  return null;
}
