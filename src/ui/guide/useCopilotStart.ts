import { usePathname } from 'expo-router';
import { useEffect } from 'react';
import { attPromptShownAtom, copilotHasShownAtom, isSignupAtom, useAtomValue } from '@/core/state';
import { attributionClient } from '@/platform/attribution';
import { useCopilot } from './CopilotProvider';
import { guideStepsAtom, type GuideType } from './steps';

const PATHS: Record<GuideType, string> = { editContact: '/chat', moments: '/moments' };

/** Whether the user is new, has not seen the guide, and is on the guide's screen. */
function useGuideWouldShow(type: GuideType): boolean {
  const isSignup = useAtomValue(isSignupAtom);
  const hasShown = useAtomValue(copilotHasShownAtom)[type];
  return usePathname() === PATHS[type] && isSignup && !hasShown;
}

function useStart(type: GuideType): void {
  const { start } = useCopilot();
  const wouldShow = useGuideWouldShow(type);
  // In builds that ask for permission to track the user, the system's question has to come first.
  const isAsked = useAtomValue(attPromptShownAtom) || !attributionClient.needsPermission;
  const step = useAtomValue(guideStepsAtom)[type];
  useEffect(() => {
    if (!wouldShow || !isAsked || !step) return undefined;
    return start(type);
  }, [wouldShow, isAsked, step, start, type]);
}

/** Shows each guide when the user opens its screen for the first time. */
export function useCopilotStart(): void {
  useStart('editContact');
  useStart('moments');
}
