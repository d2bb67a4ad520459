import { changeStoredSession, type StoredSignInDetails } from '@/core/api/sessionBackup';
import {
  checkIsLoggedIn,
  readStoredSignInDetailsJson,
  UNFINISHED_SIGN_IN_KEY,
} from '@/core/api/storedTokens';
import { tryParse } from '@/core/app';
import { readStoredJson, SyncStorage } from '@/core/state';
import type { SignInDetails, SignInMethod } from './authApi';

/*
 * The data of a sign-in is stored twice:
 * - Under `UNFINISHED_SIGN_IN_KEY` until the sign-in is finished. If the app closes before that, its
 *   next start continues the sign-in.
 * - In the sign-in details (`storedTokens.ts`) as long as the user is signed in. If a crash of the
 *   browser undoes the sign-in, the next start repeats its last steps.
 */

/**
 * A sign-in that is still in progress: the tokens are stored, but the user's moments (posts) may
 * not be restored yet.
 */
export interface UnfinishedSignIn extends StoredSignInDetails {
  method: SignInMethod;
  reply: SignInDetails;
}

/**
 * Stores the sign-in, so that the next start of the app can continue it. Deleting the previous
 * account's data does not delete the stored sign-in.
 */
export function storeUnfinishedSignIn({ method, reply }: UnfinishedSignIn): void {
  const { isSignUp, isRebound, givenName, profile } = reply;
  const signIn: UnfinishedSignIn = {
    method,
    reply: { isSignUp, isRebound, givenName, profile: { uid: profile.uid } },
  };
  const text = JSON.stringify(signIn);
  SyncStorage.setItem(UNFINISHED_SIGN_IN_KEY, text);
  // The sign-in details belong to the stored tokens, so do not store them without tokens.
  if (checkIsLoggedIn()) void changeStoredSession({ signInDetailsJson: text });
}

export const clearUnfinishedSignIn = (): void => SyncStorage.removeItem(UNFINISHED_SIGN_IN_KEY);

/**
 * Returns the sign-in that was interrupted when the app closed, so that the app can continue it.
 * Returns null if there is none, or if its tokens are no longer stored.
 */
export const getUnfinishedSignIn = (): UnfinishedSignIn | null =>
  checkIsLoggedIn() ? readStoredJson<UnfinishedSignIn | null>(UNFINISHED_SIGN_IN_KEY, null) : null;

/**
 * Restores a sign-in that a browser crash has removed from the storage. `signInJson` comes from the
 * backup of the session.
 */
export const storeUnfinishedSignInJson = (signInJson: string): void =>
  SyncStorage.setItem(UNFINISHED_SIGN_IN_KEY, signInJson);

/** Parses the stored data of a sign-in. Returns null if there is none, or if it is damaged. */
export function parseUnfinishedSignIn(
  signInJson: string | null | undefined,
): UnfinishedSignIn | null {
  const signIn = tryParse(signInJson ?? '');
  return typeof signIn === 'object' ? (signIn as UnfinishedSignIn | null) : null;
}

/** Whether the user has finished the registration, which follows a new user's first sign-in. */
export const isRegistrationFinished = (signInJson: string): boolean =>
  // The server sets `isSignUp` to true for new users. The app sets it to false when they have
  // finished the registration.
  parseUnfinishedSignIn(signInJson)?.reply.isSignUp === false;

/**
 * Records that a new user has finished the registration. Without this record, the user might have
 * to register again after a crash of the browser.
 */
export function markRegistrationFinished(): void {
  const signIn = parseUnfinishedSignIn(readStoredSignInDetailsJson());
  if (!signIn?.reply.isSignUp) return;
  const reply = { ...signIn.reply, isSignUp: false };
  void changeStoredSession({ signInDetailsJson: JSON.stringify({ ...signIn, reply }) });
}

/**
 * Whether a user is signed in and their moments are restored. Until then, the app shows only the
 * sign-in screens.
 */
export const hasCompletedSignIn = (): boolean => checkIsLoggedIn() && !getUnfinishedSignIn();
