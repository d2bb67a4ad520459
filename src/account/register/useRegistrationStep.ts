import { useFocusEffect } from 'expo-router';
import { useCallback, useRef } from 'react';
import { hideToast } from '@/platform/toast';
import { useScreenTaskStarter } from '@/ui/kit';
import { useExclusiveTask } from '@/ui/kit/useExclusiveTask';
import { ACCOUNT_TOAST_OPTIONS, showSignInError } from '../auth/failures';

/**
 * The returned `submit` calls `save` and then `showNext`, or shows the error. For invalid input,
 * `save` must reject with a `UserFacingError`.
 */
export function useRegistrationStep(save: () => Promise<unknown>, showNext: () => void) {
  const { isBusy, run } = useExclusiveTask();
  const isErrorShown = useRef(false);
  const beginWork = useScreenTaskStarter();
  useFocusEffect(
    useCallback(() => {
      // Remove the error message when the user leaves this step.
      return () => {
        if (isErrorShown.current) hideToast(ACCOUNT_TOAST_OPTIONS.id);
        isErrorShown.current = false;
      };
    }, []),
  );

  const saveAndShowNext = async () => {
    const { isStillCurrent } = beginWork();
    try {
      await save();
      // If the user is on another screen now, do not leave that screen.
      if (isStillCurrent()) showNext();
    } catch (error) {
      if (!isStillCurrent()) return;
      isErrorShown.current = true;
      showSignInError(error);
    }
  };
  return { isBusy, submit: () => run(saveAndShowNext) };
}
