import { checkIsLoggedIn } from '@/core/api/storedTokens';
import { getSessionOrigin, recordSessionOrigin } from '@/core/api/sessionBackup';
import { tryParse } from '@/core/app';
import { readStoredJson, SyncStorage } from '@/core/state';
import type { SignInAccount, SignInMethod } from './authApi';

const STORAGE_KEY = 'unfinished_sign_in';

/** A sign-in whose tokens are stored, but whose moments may still be missing on the device. */
interface UnfinishedSignIn {
  method: SignInMethod;
  reply: SignInAccount;
}

/**
 * Stores the sign-in, so that the next start can continue it. A clean-up of the device keeps it.
 */
export function storeUnfinishedSignIn({ method, reply }: UnfinishedSignIn): void {
  const { isSignUp, isRebound, givenName, profile } = reply;
  const signIn: UnfinishedSignIn = {
    method,
    reply: { isSignUp, isRebound, givenName, profile: { uid: profile.uid } },
  };
  const text = JSON.stringify(signIn);
  SyncStorage.setItem(STORAGE_KEY, text);
  recordSessionOrigin(text);
}

export const clearUnfinishedSignIn = (): void => SyncStorage.removeItem(STORAGE_KEY);

/** Returns the sign-in to continue. Without stored tokens there is none. */
export const getUnfinishedSignIn = (): UnfinishedSignIn | null =>
  checkIsLoggedIn() ? readStoredJson<UnfinishedSignIn | null>(STORAGE_KEY, null) : null;

/**
 * Marks the sign-in of a restored session as unfinished. The crash has also removed the moments
 * that the sign-in had brought to the device.
 */
export const markSignInUnfinished = (origin: string): void =>
  SyncStorage.setItem(STORAGE_KEY, origin);

/** Parses the sign-in that a session began with. */
export const parseSessionOrigin = (origin: string | null | undefined): UnfinishedSignIn | null =>
  origin ? (tryParse(origin) as UnfinishedSignIn) : null;

/**
 * Records that a new user has finished the registration. If a crash undoes the sign-in, the user
 * does not register again, and the next start restores their moments.
 */
export function recordRegistrationEnd(): void {
  const signIn = parseSessionOrigin(getSessionOrigin());
  if (!signIn?.reply.isSignUp) return;
  const reply = { ...signIn.reply, isSignUp: false };
  recordSessionOrigin(JSON.stringify({ ...signIn, reply }));
}

/**
 * Whether a user is signed in and their moments are on the device. Until then the app stays closed.
 */
export const hasCompletedSignIn = (): boolean => checkIsLoggedIn() && !getUnfinishedSignIn();
