import { reportError } from '@/core/diagnostics';
import type { SignInDetailsWithTokens, SignInMethod } from '../auth/authApi';
import type { SignInTokens } from '../auth/signInTokens';
import { verifyPendingTascalRebindMigration } from './rebindState';

/**
 * For each sign-in, the request that links the account to the sibling app. If a sign-in is repeated
 * with the same tokens, the app reuses the request, because the server accepts each linking code
 * only once.
 */
const linkRequests = new WeakMap<SignInTokens, Promise<string | null>>();

/**
 * Links the user's account to their account in Tascal, the sibling app, if a code for this is
 * stored. Resolves to whether this sign-in has linked the accounts, and never rejects.
 */
export async function linkSiblingAppAccountOncePerSignIn(
  method: SignInMethod,
  { tokens, isRebound }: SignInDetailsWithTokens,
): Promise<boolean> {
  // If the app has restarted during the sign-in, use the result from before the restart.
  if (isRebound !== undefined) return isRebound;
  // The server links only accounts that sign in with Apple or with a phone number.
  if (method !== 'apple' && method !== 'mobile_phone_number') return false;
  const request = linkRequests.get(tokens) ?? verifyPendingTascalRebindMigration();
  linkRequests.set(tokens, request);
  try {
    const sourceUserId = await request;
    return sourceUserId !== null;
  } catch (error) {
    reportError(error, { module: 'Auth', operation: 'autoVerifyTascalCode' });
    // Do not reuse the failed request. If the connection was lost, the linking code is still
    // stored, and the next sign-in attempt sends the code again.
    linkRequests.delete(tokens);
    return false;
  }
}
