import { useFocusEffect } from 'expo-router';
import { useCallback, useRef, useState } from 'react';
import { toast } from '@/platform/toast';
import { useScreenWork } from '@/ui/kit';
import { API_TOAST, tellFailure } from '../auth/failures';

/** Runs what a step saves; `save` answers whether the next one may come. */
export function useStep(save: () => Promise<boolean>, showNext: () => void) {
  const [isBusy, setIsBusy] = useState(false);
  const hasFailed = useRef(false);
  const begin = useScreenWork();
  // What went wrong here says nothing to whoever is on another screen.
  useFocusEffect(
    useCallback(
      () => () => {
        if (hasFailed.current) toast.dismiss(API_TOAST.id);
        hasFailed.current = false;
      },
      [],
    ),
  );

  const goOn = async () => {
    if (isBusy) return;
    setIsBusy(true);
    const { isHere } = begin();
    try {
      // Whoever has gone back a step meanwhile stays there.
      const isSaved = await save();
      if (!isSaved) hasFailed.current = true;
      else if (isHere()) showNext();
    } catch (error) {
      if (!isHere()) return;
      hasFailed.current = true;
      tellFailure(error);
    } finally {
      setIsBusy(false);
    }
  };
  return { isBusy, goOn };
}
