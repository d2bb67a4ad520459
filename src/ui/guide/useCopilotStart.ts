import { usePathname } from 'expo-router';
import { useEffect } from 'react';
import { attPromptShownAtom, copilotHasShownAtom, isSignupAtom, useAtomValue } from '@/core/state';
import { attributionClient } from '@/platform/attribution';
import { useCopilot } from './CopilotProvider';
import { controlMeasurersAtom, type GuideType } from './guideSteps';

const GUIDE_PATHS: Record<GuideType, string> = { editContact: '/chat', moments: '/moments' };

/**
 * Whether to show the guide: only to new users, only once, and only on the screen that contains the
 * explained control.
 */
function useGuideWouldShow(type: GuideType): boolean {
  const isSignup = useAtomValue(isSignupAtom);
  const hasShown = useAtomValue(copilotHasShownAtom)[type];
  return usePathname() === GUIDE_PATHS[type] && isSignup && !hasShown;
}

function useStartGuide(type: GuideType): void {
  const { start } = useCopilot();
  const isNeeded = useGuideWouldShow(type);
  // Some builds show a dialog that asks for the permission to track the user. In these builds,
  // start the guide only after the dialog.
  const isTrackingQuestionDone =
    useAtomValue(attPromptShownAtom) || !attributionClient.needsPermission;
  const control = useAtomValue(controlMeasurersAtom)[type];
  useEffect(() => {
    if (!isNeeded || !isTrackingQuestionDone || !control) return undefined;
    return start(type);
  }, [isNeeded, isTrackingQuestionDone, control, start, type]);
}

/** Starts a guide when the user opens its screen for the first time. */
export function useCopilotStart(): void {
  useStartGuide('editContact');
  useStartGuide('moments');
}
