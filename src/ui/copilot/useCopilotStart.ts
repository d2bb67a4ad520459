import { usePathname } from 'expo-router';
import { useEffect } from 'react';
import { attPromptShownAtom, copilotHasShownAtom, isSignupAtom, useAtomValue } from '@/core/state';
import { adAttributionClient } from '@/platform/attribution';
import { controlMeasurersAtom, type CopilotType } from './copilotControls';
import { useCopilot } from './CopilotProvider';

/** The route of the screen that contains the explained control. */
const ROUTE_BY_COPILOT: Record<CopilotType, string> = {
  editContact: '/chat',
  moments: '/moments',
};

/** Whether to show a copilot: only to new users, only once, and only on its screen. */
function useGuideWouldShow(type: CopilotType): boolean {
  const isSignup = useAtomValue(isSignupAtom);
  const hasShown = useAtomValue(copilotHasShownAtom)[type];
  return usePathname() === ROUTE_BY_COPILOT[type] && isSignup && !hasShown;
}

function useShowCopilotOnce(type: CopilotType): void {
  const { start } = useCopilot();
  const isNeeded = useGuideWouldShow(type);
  // Some builds show a dialog that asks for the permission to track the user. In these builds,
  // start the copilot only after the dialog.
  const isTrackingQuestionDone =
    useAtomValue(attPromptShownAtom) || !adAttributionClient.needsPermission;
  // Changes only when another screen registers its control. The delay of `start` then begins again.
  const measureControl = useAtomValue(controlMeasurersAtom)[type];
  useEffect(() => {
    if (!isNeeded || !isTrackingQuestionDone || !measureControl) return undefined;
    const cancelStart = start(type);
    return cancelStart;
  }, [isNeeded, isTrackingQuestionDone, measureControl, start, type]);
}

/** Starts a copilot, a guide for new users, when the user opens its screen for the first time. */
export function useCopilotStart(): void {
  useShowCopilotOnce('editContact');
  useShowCopilotOnce('moments');
}
