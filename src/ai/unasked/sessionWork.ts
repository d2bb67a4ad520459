import { getSessionGeneration } from '@/core/events';

export interface SessionWork {
  /** Waits, and rejects when the session has ended meanwhile. */
  during: <T>(work: Promise<T> | T) => Promise<T>;
  isOutlived: () => boolean;
}

/** Work that belongs to the session in which it starts. */
export function startSessionWork(): SessionWork {
  const session = getSessionGeneration();
  const isOutlived = () => session !== getSessionGeneration();
  return {
    isOutlived,
    async during(work) {
      const result = await work;
      if (isOutlived()) throw new Error('The session has ended');
      return result;
    },
  };
}
