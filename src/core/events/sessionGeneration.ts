let generation = 0;

/**
 * How many sessions have ended in this process, for what is kept by session. Work that may outlive
 * its session asks `startSessionWork`.
 */
export const getSessionGeneration = (): number => generation;

/** Only the clean-up of a session calls this, before it removes anything. */
export function invalidateSessionGeneration(): void {
  generation += 1;
}
