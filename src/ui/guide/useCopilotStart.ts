import { usePathname } from 'expo-router';
import { useEffect } from 'react';
import { attPromptShownAtom, copilotHasShownAtom, isSignupAtom, useAtomValue } from '@/core/state';
import { attributionClient } from '@/platform/attribution';
import { useCopilot } from './CopilotProvider';
import { controlMeasurersAtom, type GuideType } from './guideSteps';

const GUIDE_PATHS: Record<GuideType, string> = { editContact: '/chat', moments: '/moments' };

/** Whether the user is new, has not seen the guide, and is on the guide's screen. */
function useGuideWouldShow(type: GuideType): boolean {
  const isSignup = useAtomValue(isSignupAtom);
  const hasShown = useAtomValue(copilotHasShownAtom)[type];
  return usePathname() === GUIDE_PATHS[type] && isSignup && !hasShown;
}

function useStartGuide(type: GuideType): void {
  const { start } = useCopilot();
  const isNeeded = useGuideWouldShow(type);
  // Builds that track the user first show the system's permission dialog. Start the guide only
  // after that dialog.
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
