import { reportError } from '@/core/diagnostics';
import type { SignInDetailsWithTokens, SignInMethod } from '../auth/authApi';
import type { SignInTokens } from '../auth/signInTokens';
import { verifyPendingTascalRebindMigration } from './rebindState';

/**
 * Caches whether the accounts were linked, because the server accepts each linking code only once.
 * The keys are the tokens of the sign-in. If the user tries again with the same sign-in code, the
 * app reuses the tokens, and finds the cached result.
 */
const accountLinkResultsBySignIn = new WeakMap<SignInTokens, Promise<boolean>>();

/**
 * Sends the stored linking code, if there is one, to link the user's account to an account in
 * Tascal, the sibling app. Resolves to whether the accounts were linked. After an error, the
 * sign-in continues without the link, and the app never sends the linking code again.
 */
async function linkSiblingAppAccount(method: SignInMethod): Promise<boolean> {
  // The server links only accounts that sign in with Apple or with a phone number.
  if (method !== 'apple' && method !== 'mobile_phone_number') return false;
  try {
    const sourceUserId = await verifyPendingTascalRebindMigration();
    return !!sourceUserId;
  } catch (error) {
    reportError(error, { module: 'Auth', operation: 'autoVerifyTascalCode' });
    return false;
  }
}

/**
 * Links the user's account to an account in Tascal, the sibling app, if a code for this is
 * stored. Resolves to whether the accounts are linked. Each code works only once, so further calls
 * for the same sign-in return the first result.
 */
export function linkSiblingAppAccountOncePerSignIn(
  method: SignInMethod,
  { tokens, isRebound }: SignInDetailsWithTokens,
): Promise<boolean> {
  if (isRebound !== undefined) return Promise.resolve(isRebound);
  const result = accountLinkResultsBySignIn.get(tokens) ?? linkSiblingAppAccount(method);
  accountLinkResultsBySignIn.set(tokens, result);
  return result;
}
