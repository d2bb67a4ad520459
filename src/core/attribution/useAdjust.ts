import { usePathname } from 'expo-router';
import { useEffect } from 'react';
import { AppState } from 'react-native';
import { adAttributionClient, type TrackingPermissionStatus } from '@/platform/attribution';
import { settings } from '@/platform/settings';
import { sensorTrack } from '../analytics';
import { checkIsLoggedIn } from '../api/storedTokens';
import { logger } from '../diagnostics';
import { attPromptShownAtom, useAtom } from '../state';

/**
 * Starts Adjust, the service that finds out which advertisement led to this installation. Throws if
 * that fails.
 */
export function initAdjust(): void {
  adAttributionClient.start({
    appToken: settings.attributionToken,
    environment: 'production',
    isCostDataInAttributionEnabled: true,
  });
}

/** The names under which analytics records whether the user allows tracking. */
const TRACKING_PERMISSION_CHOICE_NAMES: Partial<Record<TrackingPermissionStatus, string>> = {
  denied: 'cancel',
  granted: 'proceed',
};

function waitUntilAppIsActive(): Promise<void> {
  if (AppState.currentState === 'active') return Promise.resolve();
  return new Promise((resolve) => {
    const subscription = AppState.addEventListener('change', (state) => {
      if (state !== 'active') return;
      subscription.remove();
      resolve();
    });
  });
}

/** Shows the system's dialog that asks for permission to track the user. Never rejects. */
async function requestTrackingPermission(): Promise<void> {
  // iOS shows the permission dialog only while the app is active. Otherwise, for example while
  // another system dialog is open, iOS immediately returns "undetermined".
  await waitUntilAppIsActive();
  try {
    const status = await adAttributionClient.requestTrackingPermission();
    const content = TRACKING_PERMISSION_CHOICE_NAMES[status];
    if (content) sensorTrack.click('guide_att_system_click', { content_info: { content } });
  } catch (error) {
    logger.warning('[useAdjust] Failed to request ATT authorization:', error);
  }
}

function useStartAdAttributionService(): void {
  useEffect(() => {
    try {
      initAdjust();
    } catch (error) {
      logger.warning('[useAdjust] Failed to initialize Adjust:', error);
    }
    return () => {
      try {
        adAttributionClient.stop();
      } catch (error) {
        logger.warning('[useAdjust] Failed to stop Adjust:', error);
      }
    };
  }, []);
}

/**
 * On iPhones, asks a signed-in user once for permission to track, when the list of chats is
 * visible.
 */
function useRequestTrackingPermission(): void {
  const isChatList = usePathname() === '/';
  const [isPromptShown, setPromptShown] = useAtom(attPromptShownAtom);

  useEffect(() => {
    if (!adAttributionClient.needsPermission || isPromptShown || !isChatList) return;
    // After a sign-in, the app opens the list of chats. So `isChatList` changes, and this effect runs
    // again.
    if (!checkIsLoggedIn()) return;
    // The tutorial for new users waits for `isPromptShown`, so set it even after an error. If this
    // effect runs again while the dialog is open, the system does not show a second dialog.
    void requestTrackingPermission().then(() => setPromptShown(true));
  }, [isChatList, isPromptShown, setPromptShown]);
}

/**
 * Uses the Adjust service to find out which advertisement led the user to the app. On iPhones, also
 * asks the user for permission to track.
 */
export function useAdjust(): void {
  useStartAdAttributionService();
  useRequestTrackingPermission();
}
