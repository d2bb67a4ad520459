import { checkIsLoggedIn } from '@/core/api/storedTokens';
import { getSessionOrigin, noteSessionOrigin } from '@/core/api/sessionCopy';
import { tryParse } from '@/core/app';
import { readStoredJson, SyncStorage } from '@/core/state';
import type { SignInMethod, SignInReply } from './authApi';

const KEY = 'unfinished_sign_in';

/** A sign-in whose tokens are stored, while the device may still lack the account's moments. */
interface UnfinishedSignIn {
  method: SignInMethod;
  reply: SignInReply;
}

/** It outlives the app, and the clean-up that makes room for the new account. */
export function noteUnfinishedSignIn({ method, reply }: UnfinishedSignIn): void {
  const { isSignUp, isRebound, givenName, profile } = reply;
  const needed: UnfinishedSignIn = {
    method,
    reply: { isSignUp, isRebound, givenName, profile: { uid: profile.uid } },
  };
  const text = JSON.stringify(needed);
  SyncStorage.setItem(KEY, text);
  noteSessionOrigin(text);
}

export const forgetUnfinishedSignIn = (): void => SyncStorage.removeItem(KEY);

/** Without tokens there is nothing to go on with. */
export const getUnfinishedSignIn = (): UnfinishedSignIn | null =>
  checkIsLoggedIn() ? readStoredJson<UnfinishedSignIn | null>(KEY, null) : null;

/**
 * For a session that came back after a crash. The crash has also taken the moments that the sign-in
 * brought, so it counts as unfinished again.
 */
export const reopenSignIn = (origin: string): void => SyncStorage.setItem(KEY, origin);

/** The sign-in that a session began with. */
export const readOrigin = (origin: string | null | undefined): UnfinishedSignIn | null =>
  origin ? (tryParse(origin) as UnfinishedSignIn) : null;

/** Whoever has registered does not begin again, and may have moments to bring back. */
export function noteRegistered(): void {
  const signIn = readOrigin(getSessionOrigin());
  if (!signIn?.reply.isSignUp) return;
  const reply = { ...signIn.reply, isSignUp: false };
  noteSessionOrigin(JSON.stringify({ ...signIn, reply }));
}

/** Whether somebody is signed in and has what the sign-in brings. Until then the app stays shut. */
export const hasEntered = (): boolean => checkIsLoggedIn() && !getUnfinishedSignIn();
