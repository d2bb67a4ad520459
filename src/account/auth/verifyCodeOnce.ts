import { cancelDeletionAndSignIn, getCancelDeletionToken } from './accountDeletion';
import type { AcceptedSignIn } from './authApi';
import { isRejectedRequest } from './failures';

/*
 * The server accepts each code only once. But the user may need the same code again, if the sign-in
 * fails after the code was accepted, or after leaving the page. So this module stores the result
 * for each code. `codeKey` consists of the e-mail address or phone number and the code.
 */

type CodeState =
  | { kind: 'checking'; reply: Promise<AcceptedSignIn> }
  | { kind: 'accepted'; reply: AcceptedSignIn }
  /**
   * The code is correct, but the account is scheduled for deletion. `cancelToken` stops the
   * deletion.
   */
  | { kind: 'deletionPending'; cancelToken: string };

/** The codes that are being checked, and the codes that the server has accepted. */
const codeStates = new Map<string, CodeState>();

/** Cancels the deletion of the account and signs the user in. */
async function cancelDeletion(codeKey: string, cancelToken: string): Promise<AcceptedSignIn> {
  try {
    return await cancelDeletionAndSignIn(cancelToken);
  } catch (error) {
    // Keep the token, so that the user can try again, unless the server has rejected the token.
    if (isRejectedRequest(error)) codeStates.delete(codeKey);
    else codeStates.set(codeKey, { kind: 'deletionPending', cancelToken });
    throw error;
  }
}

/** Checks a code that the server has not accepted yet. */
async function verifyNewCode(
  codeKey: string,
  verify: () => Promise<AcceptedSignIn>,
): Promise<AcceptedSignIn> {
  try {
    return await verify();
  } catch (error) {
    const cancelToken = getCancelDeletionToken(error);
    if (cancelToken) return cancelDeletion(codeKey, cancelToken);
    codeStates.delete(codeKey);
    throw error;
  }
}

async function checkCode(
  codeKey: string,
  verify: () => Promise<AcceptedSignIn>,
  earlierState: CodeState | undefined,
): Promise<AcceptedSignIn> {
  const reply =
    earlierState?.kind === 'deletionPending'
      ? await cancelDeletion(codeKey, earlierState.cancelToken)
      : await verifyNewCode(codeKey, verify);
  codeStates.set(codeKey, { kind: 'accepted', reply });
  return reply;
}

/**
 * Checks a code with `verify`. Resolves to the earlier reply if the server has already accepted the
 * code. If the same code is being checked, waits for that request.
 */
export function verifyCodeOnce(
  codeKey: string,
  verify: () => Promise<AcceptedSignIn>,
): Promise<AcceptedSignIn> {
  const state = codeStates.get(codeKey);
  if (state?.kind === 'checking') return state.reply;
  if (state?.kind === 'accepted' && state.reply.tokens.isHeld) {
    return Promise.resolve(state.reply);
  }
  const reply = checkCode(codeKey, verify, state);
  codeStates.set(codeKey, { kind: 'checking', reply });
  return reply;
}
