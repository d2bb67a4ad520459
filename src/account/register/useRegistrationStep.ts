import { useFocusEffect } from 'expo-router';
import { useCallback, useRef, useState } from 'react';
import { toast } from '@/platform/toast';
import { useScreenTask } from '@/ui/kit';
import { API_ERROR_TOAST, showFailure } from '../auth/failures';

/**
 * Saves a registration step and continues to the next one. `save` resolves to false if the input is
 * invalid and the user has been told why.
 */
export function useRegistrationStep(save: () => Promise<boolean>, showNext: () => void) {
  const [isBusy, setIsBusy] = useState(false);
  const hasFailed = useRef(false);
  const beginWork = useScreenTask();
  // An error of this step must not stay visible on other screens.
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
      // If the user has left the step meanwhile, do not open the next one.
      const isSaved = await save();
      if (!isSaved) hasFailed.current = true;
      else if (isStillCurrent()) showNext();
    } catch (error) {
      if (!isStillCurrent()) return;
      hasFailed.current = true;
      showFailure(error);
    } finally {
      setIsBusy(false);
    }
  };
  return { isBusy, submit };
}
