import { reportError } from '@/core/diagnostics';
import type { SignInDetailsWithTokens, SignInMethod } from '../auth/authApi';
import type { SignInTokens } from '../auth/signInTokens';
import { verifyPendingTascalRebindMigration } from './rebindState';

/**
 * The results of linking the user's account to the sibling app. A repeated sign-in has the same
 * `tokens` object, and uses the stored result, because the server accepts each linking code only
 * once.
 */
const accountLinkResultsBySignIn = new WeakMap<SignInTokens, Promise<boolean>>();

/**
 * Links the user's account to an account in Tascal, the sibling app. Resolves to false after an
 * error, so that the sign-in can continue. `verifyPendingTascalRebindMigration` has then marked the
 * code as failed, so a second attempt would not send the code again.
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
