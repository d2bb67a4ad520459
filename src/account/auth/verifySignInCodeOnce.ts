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

type CodeCheck = { kind: 'running'; result: Promise<CodeCheckResult> } | CodeCheckResult;

/** The latest check of each code, by recipient and code. */
const latestChecks = new Map<string, CodeCheck>();

/** Checks a code. If possible, reuses the latest check of the same code. Never rejects. */
async function checkCodeOrReuseResult(
  key: string,
  verify: () => Promise<SignInDetailsWithTokens>,
): Promise<CodeCheckResult> {
  const latest = latestChecks.get(key);
  if (latest?.kind === 'running') return latest.result;
  // A response whose tokens have already been stored cannot sign the user in again.
  if (latest?.kind === 'accepted' && !latest.reply.tokens.isStored) return latest;

  const result =
    latest?.kind === 'deletionPending'
      ? cancelAccountDeletion(latest.cancelToken)
      : checkCode(verify);
  latestChecks.set(key, { kind: 'running', result });
  latestChecks.set(key, await result);
  return result;
}

/**
 * Checks a code with `verify`. If possible, reuses an earlier check, because the server accepts
 * each code only once. `sentTo` is an e-mail address or a phone number.
 */
export async function verifySignInCodeOnce(
  { sentTo, code }: { sentTo: string; code: string },
  verify: () => Promise<SignInDetailsWithTokens>,
): Promise<SignInDetailsWithTokens> {
  const result = await checkCodeOrReuseResult(`${sentTo} ${code}`, verify);
  if (result.kind === 'accepted') return result.reply;
  throw result.error;
}
