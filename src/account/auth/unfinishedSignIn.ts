import { storeAndBackUpSignInDetails, type StoredSignInDetails } from '@/core/api/sessionBackup';
import { checkIsLoggedIn, readStoredSignInDetailsJson } from '@/core/api/storedTokens';
import { tryParse } from '@/core/app';
import { readStoredJson, SyncStorage } from '@/core/state';
import type { SignInDetails, SignInMethod } from './authApi';

const UNFINISHED_SIGN_IN_KEY = 'unfinished_sign_in';

/**
 * A sign-in that is still in progress: the tokens are stored, but the user's moments (posts) may
 * not be restored yet.
 */
export interface UnfinishedSignIn extends StoredSignInDetails {
  method: SignInMethod;
  reply: SignInDetails;
}

/**
 * Stores the sign-in, so that the next start of the app can continue it. The stored sign-in remains
 * when the previous account's data is deleted.
 */
export function storeUnfinishedSignIn({ method, reply }: UnfinishedSignIn): void {
  const { isSignUp, isRebound, givenName, profile } = reply;
  const signIn: UnfinishedSignIn = {
    method,
    reply: { isSignUp, isRebound, givenName, profile: { uid: profile.uid } },
  };
  const text = JSON.stringify(signIn);
  SyncStorage.setItem(UNFINISHED_SIGN_IN_KEY, text);
  storeAndBackUpSignInDetails(text);
}

export const clearUnfinishedSignIn = (): void => SyncStorage.removeItem(UNFINISHED_SIGN_IN_KEY);

/**
 * Returns the sign-in that was interrupted when the app closed, so that the app can continue it.
 * Returns null if there is none, or if its tokens are no longer stored.
 */
export const getUnfinishedSignIn = (): UnfinishedSignIn | null =>
  checkIsLoggedIn() ? readStoredJson<UnfinishedSignIn | null>(UNFINISHED_SIGN_IN_KEY, null) : null;

/**
 * Makes the app repeat the last steps of a sign-in, such as restoring the user's posts, because a
 * crash of the browser may have undone them. `origin` is the sign-in as JSON.
 */
export const storeUnfinishedSignInJson = (origin: string): void =>
  SyncStorage.setItem(UNFINISHED_SIGN_IN_KEY, origin);

/** Parses the stored data of a sign-in. `origin` is this data as JSON. */
export const parseStoredSignIn = (origin: string | null | undefined): UnfinishedSignIn | null =>
  origin ? (tryParse(origin) as UnfinishedSignIn) : null;

/**
 * Whether the user who has signed in is already registered, and so needs no registration. `origin`
 * contains the details of the sign-in as JSON.
 */
export const isStoredSignInOfRegisteredUser = (origin: string): boolean =>
  // The server sets `isSignUp` to true for new users. The app sets it to false when they have
  // finished the registration.
  parseStoredSignIn(origin)?.reply.isSignUp === false;

/**
 * Records that a new user has finished the registration. Without this record, the user might have
 * to register again after a crash of the browser.
 */
export function markRegistrationFinished(): void {
  const signIn = parseStoredSignIn(readStoredSignInDetailsJson());
  if (!signIn?.reply.isSignUp) return;
  const reply = { ...signIn.reply, isSignUp: false };
  storeAndBackUpSignInDetails(JSON.stringify({ ...signIn, reply }));
}

/**
 * Whether a user is signed in and their moments are restored. Until then, the app shows only the
 * sign-in screens.
 */
export const hasCompletedSignIn = (): boolean => checkIsLoggedIn() && !getUnfinishedSignIn();
