import { checkIsLoggedIn } from '@/core/attribution/checkIsLoggedIn';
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
  const { isSignUp, isRebound, profile } = reply;
  const needed: UnfinishedSignIn = {
    method,
    reply: { isSignUp, isRebound, profile: { uid: profile.uid } },
  };
  SyncStorage.setItem(KEY, JSON.stringify(needed));
}

export const forgetUnfinishedSignIn = (): void => SyncStorage.removeItem(KEY);

/** Without tokens there is nothing to go on with. */
export const getUnfinishedSignIn = (): UnfinishedSignIn | null =>
  checkIsLoggedIn() ? readStoredJson<UnfinishedSignIn | null>(KEY, null) : null;

/** Whether somebody is signed in and has what the sign-in brings. Until then the app stays shut. */
export const hasEntered = (): boolean => checkIsLoggedIn() && !getUnfinishedSignIn();
