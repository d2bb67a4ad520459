import { usePathname } from 'expo-router';
import { useEffect } from 'react';
import { attributionClient, type TrackingStatus } from '@/platform/attribution';
import { settings } from '@/platform/settings';
import { sensorTrack } from '../analytics';
import { checkIsLoggedIn } from '../api/storedTokens';
import { logger } from '../diagnostics';
import { attPromptShownAtom, useAtom } from '../state';

/** Starts the attribution client; its failure reaches the caller. */
export function initAdjust(): void {
  attributionClient.start({
    appToken: settings.attributionToken,
    environment: 'production',
    isCostDataInAttributionEnabled: true,
  });
}

const ANSWERS: Partial<Record<TrackingStatus, string>> = { 2: 'cancel', 3: 'proceed' };

async function askToTrack(): Promise<void> {
  try {
    const content = ANSWERS[await attributionClient.requestTrackingPermission()];
    if (content) sensorTrack.click('guide_att_system_click', { content_info: { content } });
  } catch (error) {
    logger.warning('[useAdjust] Failed to request ATT authorization:', error);
  }
}

/**
 * Runs the attribution client while the app is there, and asks an iPhone's user once whether
 * the app may track: on the conversation list, after the sign-in.
 */
export function useAdjust(): void {
  const pathname = usePathname();
  const [isPromptShown, setPromptShown] = useAtom(attPromptShownAtom);

  useEffect(() => {
    try {
      initAdjust();
    } catch (error) {
      logger.warning('[useAdjust] Failed to initialize Adjust:', error);
    }
    return () => {
      try {
        attributionClient.stop();
      } catch (error) {
        logger.warning('[useAdjust] Failed to componentWillUnmount Adjust', error);
      }
    };
  }, []);

  useEffect(() => {
    if (
      !attributionClient.needsPermission ||
      isPromptShown ||
      pathname !== '/' ||
      !checkIsLoggedIn()
    )
      return;
    void askToTrack().then(() => setPromptShown(true));
  }, [pathname, isPromptShown, setPromptShown]);
}
