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

/**
 * Delay before a tutorial appears. Controls cannot be measured while the screen's opening animation
 * moves them.
 */
const START_DELAY_MS = 200;

/** Whether to show a tutorial: only to new users, only once, and only on its screen. */
function useGuideWouldShow(type: TutorialType): boolean {
  const isSignup = useAtomValue(isSignupAtom);
  const hasShown = useAtomValue(copilotHasShownAtom)[type];
  const pathname = usePathname();
  return pathname === TUTORIAL_ROUTES[type] && isSignup && !hasShown;
}

/** Starts a tutorial for new users shortly after the control to highlight has appeared. */
function useTutorialStart(type: TutorialType): void {
  const { start } = useCopilot();
  const isNeeded = useGuideWouldShow(type);
  // Some builds show a dialog that asks for the permission to track the user. In these builds, the
  // tutorial waits until the user has answered.
  const hasAnsweredTrackingQuestion = useAtomValue(attPromptShownAtom);
  const isTrackingQuestionOpen =
    adAttributionClient.needsPermission && !hasAnsweredTrackingQuestion;
  const canStart = isNeeded && !isTrackingQuestionOpen;

  // Undefined if the control to highlight is not on the screen. When another screen with this
  // control opens, the function changes, so the effect restarts the delay.
  const measureControl = useAtomValue(tutorialControlMeasurersAtom)[type];
  useEffect(() => {
    if (!canStart || !measureControl) return undefined;
    const timer = setTimeout(() => start(type), START_DELAY_MS);
    return () => clearTimeout(timer);
  }, [canStart, measureControl, start, type]);
}

/** Starts a tutorial when a new user opens its screen for the first time. */
export function useCopilotStart(): void {
  useTutorialStart('editContact');
  useTutorialStart('moments');
}
