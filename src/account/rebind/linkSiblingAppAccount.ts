import { reportError } from '@/core/diagnostics';
import type { SignInDetailsWithTokens, SignInMethod } from '../auth/authApi';
import type { SignInTokens } from '../auth/signInTokens';
import { verifyPendingTascalRebindMigration } from './rebindState';

/**
 * Whether each sign-in has linked the accounts. If the user leaves the sign-in page and enters the
 * same sign-in code again, the app continues with the same tokens. It must then not send the linking
 * code again, because the server accepts each linking code only once.
 */
const linkResults = new WeakMap<SignInTokens, Promise<boolean>>();

async function linkWithStoredCode(tokens: SignInTokens): Promise<boolean> {
  try {
    const sourceUserId = await verifyPendingTascalRebindMigration();
    return sourceUserId !== null;
  } catch (error) {
    reportError(error, { module: 'Auth', operation: 'autoVerifyTascalCode' });
    // If the connection was lost, the code is still stored, and the next attempt sends it again.
    linkResults.delete(tokens);
    return false;
  }
}

/**
 * Links the user's account to their account in Tascal, the sibling app, if a code for this is
 * stored. Resolves to whether this sign-in has linked the accounts. Never rejects: after an error,
 * the sign-in continues without the link.
 */
export function linkSiblingAppAccountOncePerSignIn(
  method: SignInMethod,
  { tokens, isRebound }: SignInDetailsWithTokens,
): Promise<boolean> {
  // The app was restarted during the sign-in, and has stored the result.
  if (isRebound !== undefined) return Promise.resolve(isRebound);
  // The server links only accounts that sign in with Apple or with a phone number.
  if (method !== 'apple' && method !== 'mobile_phone_number') return Promise.resolve(false);
  const result = linkResults.get(tokens) ?? linkWithStoredCode(tokens);
  linkResults.set(tokens, result);
  return result;
}
