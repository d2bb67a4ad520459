import { usePathname } from 'expo-router';
import { useEffect } from 'react';
import { attPromptShownAtom, copilotHasShownAtom, isSignupAtom, useAtomValue } from '@/core/state';
import { adAttributionClient } from '@/platform/attribution';
import {
  tutorialControlMeasurersAtom,
  type TutorialControlMeasurer,
  type TutorialType,
} from './copilotControls';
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
  return usePathname() === TUTORIAL_ROUTES[type] && isSignup && !hasShown;
}

/**
 * Returns the control that the tutorial should highlight now, represented by the function that
 * measures the control. Returns undefined if the tutorial should not appear, or if the control is
 * not on the screen.
 */
function useControlToHighlight(type: TutorialType): TutorialControlMeasurer | undefined {
  const isNeeded = useGuideWouldShow(type);
  const control = useAtomValue(tutorialControlMeasurersAtom)[type];
  // Some builds show a dialog that asks for the permission to track the user. In these builds, the
  // tutorial waits until the user has answered.
  const hasAnsweredTrackingQuestion = useAtomValue(attPromptShownAtom);
  const isTrackingQuestionOpen =
    adAttributionClient.needsPermission && !hasAnsweredTrackingQuestion;
  return isNeeded && !isTrackingQuestionOpen ? control : undefined;
}

/** Starts a tutorial as soon as its control is on the screen. */
function useTutorialStart(type: TutorialType): void {
  const { start } = useCopilot();
  const control = useControlToHighlight(type);
  useEffect(() => {
    if (!control) return undefined;
    const timer = setTimeout(() => start(type), START_DELAY_MS);
    return () => clearTimeout(timer);
  }, [control, start, type]);
}

/** Starts a tutorial when a new user opens its screen for the first time. */
export function useCopilotStart(): void {
  useTutorialStart('editContact');
  useTutorialStart('moments');
}
