import { hideToast } from '@/platform/toast';
import { resumeContactMemorySync } from '@/roles';
import { getTascalRebindMigrationState } from '../rebind/rebindState';
import { ACCOUNT_TOAST_OPTIONS } from './failures';

/**
 * The newest attempt to sign in. `markSignInComplete` and `cancelSignIn` clear it, but a failure
 * does not.
 */
let newestAttempt: AbortController | undefined;

/** Whether a sign-in has begun since the app started, and is not complete yet. */
export const isSigningIn = (): boolean => newestAttempt !== undefined;

/**
 * Begins a sign-in, and cancels the previous sign-in if it is still running. Returns a signal that
 * is aborted when the user leaves the page or begins another sign-in.
 */
export function beginSignInAttempt(): AbortSignal {
  newestAttempt?.abort();
  newestAttempt = new AbortController();
  return newestAttempt.signal;
}

/**
 * Call this after a successful sign-in. Otherwise, leaving the sign-in pages would cancel the
 * sign-in. Also resumes the upload of the roles' memories.
 */
export function markSignInComplete(): void {
  newestAttempt = undefined;
  // The upload was paused when the previous session ended.
  resumeContactMemorySync('session-ending');
  // If a later sign-in will link the account to the sibling app, keep the upload of the roles'
  // memories paused until then.
  const isLinkPending = getTascalRebindMigrationState() !== null;
  if (!isLinkPending) resumeContactMemorySync('tascal-rebind');
}

/**
 * Cancels the current sign-in. Call this when the user leaves the page or chooses another way to
 * sign in.
 */
export function cancelSignIn(): void {
  if (!newestAttempt) return;
  newestAttempt.abort();
  newestAttempt = undefined;
  // Remove the toast that says "Verifying…", or the error of a failed attempt.
  hideToast(ACCOUNT_TOAST_OPTIONS.id);
}
