import { usePathname } from 'expo-router';
import { useEffect } from 'react';
import { attPromptShownAtom, copilotHasShownAtom, isSignupAtom, useAtomValue } from '@/core/state';
import { adAttributionClient } from '@/platform/attribution';
import { useCopilot } from './CopilotProvider';
import { measureFunctionsByFeatureTourAtom, type FeatureTourType } from './guideSteps';

const SCREEN_ROUTE_BY_FEATURE_TOUR: Record<FeatureTourType, string> = {
  editContact: '/chat',
  moments: '/moments',
};

/**
 * Whether to show the guide: only to new users, only once, and only on the screen that contains the
 * explained control.
 */
function useGuideWouldShow(type: FeatureTourType): boolean {
  const isSignup = useAtomValue(isSignupAtom);
  const hasShown = useAtomValue(copilotHasShownAtom)[type];
  return usePathname() === SCREEN_ROUTE_BY_FEATURE_TOUR[type] && isSignup && !hasShown;
}

function useShowFeatureTourOnce(type: FeatureTourType): void {
  const { start } = useCopilot();
  const isNeeded = useGuideWouldShow(type);
  // Some builds show a dialog that asks for the permission to track the user. In these builds,
  // start the guide only after the dialog.
  const isTrackingQuestionDone =
    useAtomValue(attPromptShownAtom) || !adAttributionClient.needsPermission;
  const control = useAtomValue(measureFunctionsByFeatureTourAtom)[type];
  useEffect(() => {
    if (!isNeeded || !isTrackingQuestionDone || !control) return undefined;
    return start(type);
  }, [isNeeded, isTrackingQuestionDone, control, start, type]);
}

/** Starts a guide when the user opens its screen for the first time. */
export function useCopilotStart(): void {
  useShowFeatureTourOnce('editContact');
  useShowFeatureTourOnce('moments');
}
