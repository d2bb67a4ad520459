import { reportError } from '@/core/diagnostics';
import type { AcceptedSignIn, SignInMethod } from '../auth/authApi';
import type { SignInTokens } from '../auth/signInTokens';
import { verifyPendingTascalRebindMigration } from './rebindState';

/**
 * Whether the accounts were joined, by the tokens of the sign-in. If the user repeats a sign-in with
 * the same code, the tokens are the same object, so the first result is found. It is a promise,
 * because the user can repeat the sign-in while the accounts are still being joined.
 */
const accountJoinResults = new WeakMap<SignInTokens, Promise<boolean>>();

/** Resolves to whether the accounts were joined. Never rejects: errors are reported. */
async function joinSiblingAppAccount(method: SignInMethod): Promise<boolean> {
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
 * Joins the user's account with an account of the sibling app, if a code for this was stored before
 * the sign-in. Resolves to whether the accounts are joined. The server accepts the code only once,
 * so a repeated sign-in resolves to the first result. Never rejects.
 */
export function joinSiblingAppAccountOnce(
  method: SignInMethod,
  { tokens, isRebound }: AcceptedSignIn,
): Promise<boolean> {
  if (isRebound !== undefined) return Promise.resolve(isRebound);
  const result = accountJoinResults.get(tokens) ?? joinSiblingAppAccount(method);
  accountJoinResults.set(tokens, result);
  return result;
}
