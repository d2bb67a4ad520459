let generation = 0;

/**
 * How many sessions have ended in this process. Work that may outlive its session notes it at
 * the start and compares after each wait: when it differs, the result is dropped.
 */
export const getSessionGeneration = (): number => generation;

/** Only the clean-up of a session calls this, before it removes anything. */
export function invalidateSessionGeneration(): void {
  generation += 1;
}
