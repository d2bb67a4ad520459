import { usePathname } from 'expo-router';
import { useEffect } from 'react';
import { attPromptShownAtom, copilotHasShownAtom, isSignupAtom, useAtomValue } from '@/core/state';
import { adAttributionClient } from '@/platform/attribution';
import { tutorialControlMeasurersAtom, type TutorialType } from './copilotControls';
import { useCopilot } from './CopilotProvider';

/** The route of the screen with the control that the tutorial highlights. */
const TUTORIAL_ROUTES: Record<TutorialType, string> = {
  editContact: '/chat',
  moments: '/moments',
};

/** Whether to show a tutorial: only to new users, only once, and only on its screen. */
function useGuideWouldShow(type: TutorialType): boolean {
  const isSignup = useAtomValue(isSignupAtom);
  const hasShown = useAtomValue(copilotHasShownAtom)[type];
  return usePathname() === TUTORIAL_ROUTES[type] && isSignup && !hasShown;
}

function useShowTutorialOnce(type: TutorialType): void {
  const { start } = useCopilot();
  const isNeeded = useGuideWouldShow(type);
  // Some builds show a dialog that asks for the permission to track the user. In these builds,
  // start the tutorial only after the dialog.
  const isTrackingQuestionDone =
    useAtomValue(attPromptShownAtom) || !adAttributionClient.needsPermission;
  // If another screen registers its control, `measureControl` changes. The effect then restarts the
  // delay, to wait for the opening animation of that screen.
  const measureControl = useAtomValue(tutorialControlMeasurersAtom)[type];
  useEffect(() => {
    if (!isNeeded || !isTrackingQuestionDone || !measureControl) return undefined;
    const cancelStart = start(type);
    return cancelStart;
  }, [isNeeded, isTrackingQuestionDone, measureControl, start, type]);
}

/** Starts a tutorial when a new user opens its screen for the first time. */
export function useCopilotStart(): void {
  useShowTutorialOnce('editContact');
  useShowTutorialOnce('moments');
}
