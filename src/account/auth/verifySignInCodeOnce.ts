import type { SignInDetailsWithTokens } from './authApi';
import { cancelAccountDeletionAndSignIn, getTokenToCancelAccountDeletion } from './cancelDeletion';
import { hasClientErrorStatus } from './failures';

/*
 * The server accepts each code only once. But the user may need the same code again, if the sign-in
 * fails after the code was accepted, or after leaving the page. So this module keeps the result of
 * each code in memory.
 */

type CodeCheckResult =
  | { kind: 'accepted'; reply: SignInDetailsWithTokens }
  /**
   * The code is correct, but the account is still scheduled for deletion, because the request to
   * cancel the deletion has failed. Another request with `cancelToken` may succeed.
   */
  | { kind: 'deletionPending'; cancelToken: string; error: unknown }
  | { kind: 'failed'; error: unknown };

/** Cancels the deletion of the account and signs the user in. */
async function cancelAccountDeletion(cancelToken: string): Promise<CodeCheckResult> {
  try {
    const reply = await cancelAccountDeletionAndSignIn(cancelToken);
    return { kind: 'accepted', reply };
  } catch (error) {
    // If the server has rejected the request, a retry with the same token would fail, too.
    const canRetry = !hasClientErrorStatus(error);
    return canRetry ? { kind: 'deletionPending', cancelToken, error } : { kind: 'failed', error };
  }
}

/**
 * Sends the code to the server with `verify`. If the user has asked for the deletion of the
 * account, cancels the deletion and signs in.
 */
async function checkCode(verify: () => Promise<SignInDetailsWithTokens>): Promise<CodeCheckResult> {
  try {
    const reply = await verify();
    return { kind: 'accepted', reply };
  } catch (error) {
    const cancelToken = getTokenToCancelAccountDeletion(error);
    return cancelToken ? cancelAccountDeletion(cancelToken) : { kind: 'failed', error };
  }
}

/** Does only what the previous check of the same code, if there was one, has left to do. */
async function continueCheck(
  previous: CodeCheckResult | undefined,
  verify: () => Promise<SignInDetailsWithTokens>,
): Promise<CodeCheckResult> {
  // If the tokens were stored, the code has already signed the user in, so ask the server again.
  if (previous?.kind === 'accepted' && !previous.reply.tokens.isStored) return previous;
  if (previous?.kind === 'deletionPending') return cancelAccountDeletion(previous.cancelToken);
  return checkCode(verify);
}

/** The results of the latest checks, by recipient and code. */
const lastResults = new Map<string, CodeCheckResult>();
const runningChecks = new Map<string, Promise<CodeCheckResult>>();

async function checkAndStoreResult(
  key: string,
  verify: () => Promise<SignInDetailsWithTokens>,
): Promise<CodeCheckResult> {
  try {
    const result = await continueCheck(lastResults.get(key), verify);
    lastResults.set(key, result);
    return result;
  } finally {
    runningChecks.delete(key);
  }
}

/**
 * Checks a code with `verify`, but sends each code only once. If the server has already accepted
 * the code, resolves to the earlier response. If the code is being checked, waits for that request.
 * `sentTo` is the e-mail address or phone number to which the code was sent.
 */
export async function verifySignInCodeOnce(
  { sentTo, code }: { sentTo: string; code: string },
  verify: () => Promise<SignInDetailsWithTokens>,
): Promise<SignInDetailsWithTokens> {
  const key = `${sentTo} ${code}`;
  const check = runningChecks.get(key) ?? checkAndStoreResult(key, verify);
  runningChecks.set(key, check);
  const result = await check;
  if (result.kind === 'accepted') return result.reply;
  throw result.error;
}
