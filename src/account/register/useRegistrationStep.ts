import { useFocusEffect } from 'expo-router';
import { useCallback, useRef, useState } from 'react';
import { toast } from '@/platform/toast';
import { useScreenTask } from '@/ui/kit';
import { API_ERROR_TOAST, showSignInError } from '../auth/failures';

/**
 * Returns the state of a registration step, with a function that saves the step and then calls
 * `showNext`. `save` resolves to false if the input is invalid; it must show the reason.
 */
export function useRegistrationStep(save: () => Promise<boolean>, showNext: () => void) {
  const [isBusy, setIsBusy] = useState(false);
  const hasFailed = useRef(false);
  const beginWork = useScreenTask();
  // Remove the error message when the user leaves this step.
  useFocusEffect(
    useCallback(
      () => () => {
        if (hasFailed.current) toast.dismiss(API_ERROR_TOAST.id);
        hasFailed.current = false;
      },
      [],
    ),
  );

  const submit = async () => {
    if (isBusy) return;
    setIsBusy(true);
    const { isStillCurrent } = beginWork();
    try {
      // Do not open the next step if the user has left this step in the meantime.
      const isSaved = await save();
      if (!isSaved) hasFailed.current = true;
      else if (isStillCurrent()) showNext();
    } catch (error) {
      if (!isStillCurrent()) return;
      hasFailed.current = true;
      showSignInError(error);
    } finally {
      setIsBusy(false);
    }
  };
  return { isBusy, submit };
}
