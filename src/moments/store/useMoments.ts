import { momentsAtom, useAtom } from '@/core/state';
import { processImageUnderstanding, resumePendingImageUnderstanding } from './imageUnderstanding';
import { addMoment, deleteMoment } from './momentList';

/** The moments of the user and of the roles, oldest first, and what can be done with them. */
export function useMoments() {
  const [moments, setMoments] = useAtom(momentsAtom);
  return {
    moments,
    setMoments,
    addMoment,
    deleteMoment,
    processImageUnderstanding,
    resumePendingImageUnderstanding,
  };
}
