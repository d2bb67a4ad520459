import { cancelDeletionAndSignIn, getCancelDeletionToken } from './accountDeletion';
import type { AcceptedSignIn } from './authApi';
import { isRejectedRequest } from './failures';

/*
 * The server accepts each code only once. But the user may need the same code again, if the sign-in
 * fails after the code was accepted, or after leaving the page. So this module stores the result
 * for each code. `codeKey` consists of the e-mail address or phone number and the code.
 */

type SignInCodeState =
  | { kind: 'checking'; reply: Promise<AcceptedSignIn> }
  | { kind: 'accepted'; reply: AcceptedSignIn }
  /**
   * The code is correct, but the account is scheduled for deletion. `cancelToken` stops the
   * deletion.
   */
  | { kind: 'deletionPending'; cancelToken: string };

/** The state of each code that is being checked or that the server has accepted, by `codeKey`. */
const signInCodeStates = new Map<string, SignInCodeState>();

/** Cancels the deletion of the account and signs the user in. */
async function cancelDeletion(codeKey: string, cancelToken: string): Promise<AcceptedSignIn> {
  try {
    return await cancelDeletionAndSignIn(cancelToken);
  } catch (error) {
    // Keep the token, so that the user can try again, unless the server has rejected the token.
    if (isRejectedRequest(error)) signInCodeStates.delete(codeKey);
    else signInCodeStates.set(codeKey, { kind: 'deletionPending', cancelToken });
    throw error;
  }
}

/**
 * Sends a code to the server with `verify`. If the account is scheduled for deletion, cancels the
 * deletion.
 */
async function verifyCodeOnServer(
  codeKey: string,
  verify: () => Promise<AcceptedSignIn>,
): Promise<AcceptedSignIn> {
  try {
    return await verify();
  } catch (error) {
    const cancelToken = getCancelDeletionToken(error);
    if (cancelToken) return cancelDeletion(codeKey, cancelToken);
    signInCodeStates.delete(codeKey);
    throw error;
  }
}

async function checkCodeAndStoreResult(
  codeKey: string,
  verify: () => Promise<AcceptedSignIn>,
  earlierState: SignInCodeState | undefined,
): Promise<AcceptedSignIn> {
  const reply =
    earlierState?.kind === 'deletionPending'
      ? await cancelDeletion(codeKey, earlierState.cancelToken)
      : await verifyCodeOnServer(codeKey, verify);
  signInCodeStates.set(codeKey, { kind: 'accepted', reply });
  return reply;
}

/**
 * Checks a code with `verify`, but sends each code only once. If the server has already accepted
 * the code, resolves to the earlier response. If the code is being checked, waits for that request.
 */
export function verifyCodeOnce(
  codeKey: string,
  verify: () => Promise<AcceptedSignIn>,
): Promise<AcceptedSignIn> {
  const state = signInCodeStates.get(codeKey);
  if (state?.kind === 'checking') return state.reply;
  if (state?.kind === 'accepted' && state.reply.tokens.isUnstored) {
    return Promise.resolve(state.reply);
  }
  const reply = checkCodeAndStoreResult(codeKey, verify, state);
  signInCodeStates.set(codeKey, { kind: 'checking', reply });
  return reply;
}
