import { toast } from '@/platform/toast';
import { API_ERROR_TOAST } from './failures';

/** The newest attempt to sign in. A failed attempt stays set until the user leaves the page. */
let newestAttempt: AbortController | undefined;

/** Whether the user has begun to sign in since the app started, and the sign-in is not complete. */
export const isSigningIn = (): boolean => newestAttempt !== undefined;

/**
 * Begins an attempt to sign in, and cancels the previous attempt. Returns a signal that is aborted
 * when the user leaves the page or begins another attempt.
 */
export function beginSignIn(): AbortSignal {
  newestAttempt?.abort();
  newestAttempt = new AbortController();
  return newestAttempt.signal;
}

/** Marks the user as signed in, so that leaving the sign-in pages no longer cancels the sign-in. */
export function markSignInComplete(): void {
  newestAttempt = undefined;
}

/**
 * Cancels the current attempt, because the user has left its page or chosen another way to sign in.
 */
export function cancelSignIn(): void {
  if (!newestAttempt) return;
  newestAttempt.abort();
  newestAttempt = undefined;
  // Remove the toast that says "Verifying…".
  toast.dismiss(API_ERROR_TOAST.id);
}
