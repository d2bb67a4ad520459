import type { SignInDetailsWithTokens } from './authApi';
import { cancelAccountDeletionAndSignIn, getTokenToCancelAccountDeletion } from './cancelDeletion';
import { hasClientErrorStatus } from './failures';

/*
 * The server accepts each code only once. But the user may need the same code again, if the sign-in
 * fails after the code was accepted, or after leaving the page. So this module keeps the result of
 * each code in memory.
 */

type SignInCodeCheck =
  | { kind: 'checking'; reply: Promise<SignInDetailsWithTokens> }
  | { kind: 'accepted'; reply: SignInDetailsWithTokens }
  /**
   * The code is correct, but the account is still scheduled for deletion. `cancelToken` stops the
   * deletion.
   */
  | { kind: 'deletionPending'; cancelToken: string };

interface SentCode {
  /** The e-mail address or phone number to which the code was sent. */
  sentTo: string;
  code: string;
}

/** The results by code and recipient. The keys come from `toKey`. */
const codeChecks = new Map<string, SignInCodeCheck>();

const toKey = ({ sentTo, code }: SentCode): string => `${sentTo} ${code}`;

/** Cancels the deletion of the account and signs the user in. */
async function cancelAccountDeletion(
  key: string,
  cancelToken: string,
): Promise<SignInDetailsWithTokens> {
  try {
    const reply = await cancelAccountDeletionAndSignIn(cancelToken);
    codeChecks.set(key, { kind: 'accepted', reply });
    return reply;
  } catch (error) {
    // If the server has rejected the request, a retry with the same `cancelToken` would fail, too,
    // so delete the token. After other errors, such as a lost connection, keep the token, so that
    // the user can try again with the same code.
    if (hasClientErrorStatus(error)) codeChecks.delete(key);
    else codeChecks.set(key, { kind: 'deletionPending', cancelToken });
    throw error;
  }
}

/**
 * Sends the sign-in code to the server with `verify`. If the user has asked for the deletion of the
 * account, cancels the deletion and signs in.
 */
async function checkCode(
  key: string,
  verify: () => Promise<SignInDetailsWithTokens>,
): Promise<SignInDetailsWithTokens> {
  try {
    const reply = await verify();
    codeChecks.set(key, { kind: 'accepted', reply });
    return reply;
  } catch (error) {
    const cancelToken = getTokenToCancelAccountDeletion(error);
    if (cancelToken) return cancelAccountDeletion(key, cancelToken);
    codeChecks.delete(key);
    throw error;
  }
}

/**
 * Checks a code with `verify`, but sends each code only once. If the server has already accepted
 * the code, resolves to the earlier response. If the code is being checked, waits for that request.
 */
export function verifySignInCodeOnce(
  sentCode: SentCode,
  verify: () => Promise<SignInDetailsWithTokens>,
): Promise<SignInDetailsWithTokens> {
  const key = toKey(sentCode);
  const state = codeChecks.get(key);
  if (state?.kind === 'checking') return state.reply;
  // If the server has accepted this code, but the sign-in has failed or was cancelled afterwards,
  // reuse the response, because the server accepts each code only once. After a successful sign-in,
  // `isUnstored` stays false, even if the user signs out.
  if (state?.kind === 'accepted' && state.reply.tokens.isUnstored) {
    return Promise.resolve(state.reply);
  }
  const reply =
    state?.kind === 'deletionPending'
      ? cancelAccountDeletion(key, state.cancelToken)
      : checkCode(key, verify);
  // Until the server responds, further calls with the same code return this `reply` instead of
  // sending the code again.
  codeChecks.set(key, { kind: 'checking', reply });
  return reply;
}
