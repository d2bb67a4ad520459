import { usePathname } from 'expo-router';
import { useEffect } from 'react';
import { attPromptShownAtom, copilotHasShownAtom, isSignupAtom, useAtomValue } from '@/core/state';
import { attributionClient } from '@/platform/attribution';
import { useCopilot } from './CopilotProvider';
import { guideStepsAtom, type GuideType } from './steps';

const PATHS: Record<GuideType, string> = { editContact: '/chat', moments: '/moments' };

/** A new user is on the screen of this guide, and has not seen the guide. */
function useGuideWouldShow(type: GuideType): boolean {
  const isSignup = useAtomValue(isSignupAtom);
  const hasShown = useAtomValue(copilotHasShownAtom)[type];
  return usePathname() === PATHS[type] && isSignup && !hasShown;
}

function useStart(type: GuideType): void {
  const { start } = useCopilot();
  const wouldShow = useGuideWouldShow(type);
  // The system's question about tracking comes first, in a build that asks it.
  const isAsked = useAtomValue(attPromptShownAtom) || !attributionClient.needsPermission;
  const step = useAtomValue(guideStepsAtom)[type];
  useEffect(
    () => (wouldShow && isAsked && step ? start(type) : undefined),
    [wouldShow, isAsked, step, start, type],
  );
}

/** Starts each guide when its screen comes into view. */
export function useCopilotStart(): void {
  useStart('editContact');
  useStart('moments');
}
