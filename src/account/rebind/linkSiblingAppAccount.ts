import { reportError } from '@/core/diagnostics';
import type { SignInDetailsWithTokens, SignInMethod } from '../auth/authApi';
import type { SignInTokens } from '../auth/signInTokens';
import { verifyPendingTascalRebindMigration } from './rebindState';

/**
 * The request of each sign-in that links the accounts. If the user leaves the sign-in page and
 * enters the same sign-in code again, the app continues with the same tokens. It must then not send
 * the linking code again, because the server accepts each linking code only once.
 */
const linkRequests = new WeakMap<SignInTokens, Promise<string | null>>();

/**
 * Links the user's account to their account in Tascal, the sibling app, if a code for this is
 * stored. Resolves to whether this sign-in has linked the accounts. Never rejects: after an error,
 * the sign-in continues without the link.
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
    // If the connection was lost, the code is still stored. Let the next attempt send it again.
    linkRequests.delete(tokens);
    return false;
  }
}
