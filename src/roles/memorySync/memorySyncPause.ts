/**
 * Why the sync of the roles' memories is paused:
 * - `session-ending`: the user is signing out or is signed out
 * - `tascal-rebind`: the account will be joined with an account of the sibling app Tascal
 */
export type MemorySyncPauseReason = 'session-ending' | 'tascal-rebind';

/** Why the sync is paused at the moment. The sync runs only while this set is empty. */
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
 * Calls the listener whenever the last reason for a pause has ended and the sync resumes. Returns a
 * function that unsubscribes.
 */
export function subscribeToContactMemorySyncResume(listener: () => void): () => void {
  resumeListeners.add(listener);
  return () => void resumeListeners.delete(listener);
}
