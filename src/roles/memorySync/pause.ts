/**
 * `session-ending`: the user is signing out. `tascal-rebind`: the account is being linked to
 * another Tascal user.
 */
export type MemorySyncPauseReason = 'session-ending' | 'tascal-rebind';

const reasons = new Set<MemorySyncPauseReason>();
const resumeListeners = new Set<() => void>();

export const isContactMemorySyncPaused = (): boolean => reasons.size > 0;

export function pauseContactMemorySync(reason: MemorySyncPauseReason): void {
  reasons.add(reason);
}

export function resumeContactMemorySync(reason: MemorySyncPauseReason): void {
  const wasLast = reasons.delete(reason) && reasons.size === 0;
  if (wasLast) resumeListeners.forEach((listener) => listener());
}

/**
 * Calls the listener whenever no reason for a pause is left. Returns a function that unsubscribes.
 */
export function subscribeToContactMemorySyncResume(listener: () => void): () => void {
  resumeListeners.add(listener);
  return () => void resumeListeners.delete(listener);
}
