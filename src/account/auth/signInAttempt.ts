import { toast } from '@/platform/toast';
import { API_TOAST } from './failures';

/** A sign-in, from the press to the first screen. */
export interface SignInAttempt {
  /** Takes the session back out of the store, once it is there. */
  undo?: () => void;
}

/** Only the newest sign-in counts: an older one that hangs must not take its place. */
let newest: SignInAttempt | undefined;

export const isGivenUp = (attempt: SignInAttempt): boolean => attempt !== newest;

/** Whether one was begun since the app started. */
export const isSigningIn = (): boolean => newest !== undefined;

export function beginSignIn(): SignInAttempt {
  newest?.undo?.();
  newest = {};
  return newest;
}

/** The user is in: whoever leaves the pages of the way in gives nothing up any more. */
export function completeSignIn(): void {
  newest = undefined;
}

/** The user turns to something else, and does not want to be signed in later on. */
export function giveUpSignIn(): void {
  if (!newest) return;
  newest.undo?.();
  newest = undefined;
  // It says that the code is being checked.
  toast.dismiss(API_TOAST.id);
}
