/**
 * `session-ending`: the user is signing out. `tascal-rebind`: the account is being linked to
 * another Tascal user.
 */
export type MemorySyncPauseReason = 'session-ending' | 'tascal-rebind';

const pauseReasons = new Set<MemorySyncPauseReason>();
const resumeListeners = new Set<() => void>();

export const isContactMemorySyncPaused = (): boolean => pauseReasons.size > 0;

export function pauseContactMemorySync(reason: MemorySyncPauseReason): void {
  pauseReasons.add(reason);
}

export function resumeContactMemorySync(reason: MemorySyncPauseReason): void {
  const isResumed = pauseReasons.delete(reason) && pauseReasons.size === 0;
  if (isResumed) resumeListeners.forEach((listener) => listener());
}

/**
 * Calls the listener whenever no reason for a pause is left. Returns a function that unsubscribes.
 */
export function subscribeToContactMemorySyncResume(listener: () => void): () => void {
  resumeListeners.add(listener);
  return () => void resumeListeners.delete(listener);
}
