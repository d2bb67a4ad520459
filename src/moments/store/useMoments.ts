import { momentsAtom, useAtom } from '@/core/state';
import { processImageUnderstanding, resumePendingImageUnderstanding } from './imageUnderstanding';
import { addMoment, deleteMoment } from './momentList';

/**
 * Returns all moments (the posts of the feed), oldest first, and the functions that change them.
 */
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
