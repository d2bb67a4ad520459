import { useState } from 'react';
import { tellFailure } from '../auth/failures';

/** Runs what a step saves; `save` answers whether the next one may come. */
export function useStep(save: () => Promise<boolean>, showNext: () => void) {
  const [isBusy, setIsBusy] = useState(false);
  const goOn = async () => {
    if (isBusy) return;
    setIsBusy(true);
    try {
      if (await save()) showNext();
    } catch (error) {
      tellFailure(error);
    } finally {
      setIsBusy(false);
    }
  };
  return { isBusy, goOn };
}
