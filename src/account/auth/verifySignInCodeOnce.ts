import type { SignInDetailsWithTokens } from './authApi';
import { cancelAccountDeletionAndSignIn, getTokenToCancelAccountDeletion } from './cancelDeletion';
import { hasClientErrorStatus } from './failures';

/*
 * The server accepts each code only once. But the user may need the same code again, if the sign-in
 * fails after the code was accepted, or after leaving the page. So this module stores the result
 * for each code. `phoneOrEmailAndCode` consists of the e-mail address or phone number and the code.
 */

type SignInCodeCheck =
  | { kind: 'checking'; reply: Promise<SignInDetailsWithTokens> }
  | { kind: 'accepted'; reply: SignInDetailsWithTokens }
  /**
   * The code is correct, but the account is still scheduled for deletion. `cancelToken` stops the
   * deletion.
   */
  | { kind: 'deletionPending'; cancelToken: string };

/**
 * Remembers the codes that were sent to the server, because the server accepts each code only once.
 */
const codeChecksByPhoneOrEmailAndCode = new Map<string, SignInCodeCheck>();

/** Cancels the deletion of the account and signs the user in. */
async function cancelAccountDeletion(
  phoneOrEmailAndCode: string,
  cancelToken: string,
): Promise<SignInDetailsWithTokens> {
  try {
    const reply = await cancelAccountDeletionAndSignIn(cancelToken);
    codeChecksByPhoneOrEmailAndCode.set(phoneOrEmailAndCode, { kind: 'accepted', reply });
    return reply;
  } catch (error) {
    // If the server has rejected the request, the same request would fail again, so delete its
    // data. After other errors, such as a lost connection, keep the data, so that the user can try
    // again with the same code.
    if (hasClientErrorStatus(error)) codeChecksByPhoneOrEmailAndCode.delete(phoneOrEmailAndCode);
    else
      codeChecksByPhoneOrEmailAndCode.set(phoneOrEmailAndCode, {
        kind: 'deletionPending',
        cancelToken,
      });
    throw error;
  }
}

/**
 * Sends the sign-in code to the server with `verify`. If the user has asked for the deletion of the
 * account, cancels the deletion and signs in.
 */
async function checkCode(
  phoneOrEmailAndCode: string,
  verify: () => Promise<SignInDetailsWithTokens>,
): Promise<SignInDetailsWithTokens> {
  try {
    const reply = await verify();
    codeChecksByPhoneOrEmailAndCode.set(phoneOrEmailAndCode, { kind: 'accepted', reply });
    return reply;
  } catch (error) {
    const cancelToken = getTokenToCancelAccountDeletion(error);
    if (cancelToken) return cancelAccountDeletion(phoneOrEmailAndCode, cancelToken);
    codeChecksByPhoneOrEmailAndCode.delete(phoneOrEmailAndCode);
    throw error;
  }
}

/**
 * Checks a code with `verify`, but sends each code only once. If the server has already accepted
 * the code, resolves to the earlier response. If the code is being checked, waits for that request.
 */
export function verifySignInCodeOnce(
  phoneOrEmailAndCode: string,
  verify: () => Promise<SignInDetailsWithTokens>,
): Promise<SignInDetailsWithTokens> {
  const state = codeChecksByPhoneOrEmailAndCode.get(phoneOrEmailAndCode);
  if (state?.kind === 'checking') return state.reply;
  // Use the earlier response again if its tokens are not stored, for example after a failed or
  // cancelled sign-in. After a complete sign-in, the server must check the code again.
  if (state?.kind === 'accepted' && state.reply.tokens.isUnstored) {
    return Promise.resolve(state.reply);
  }
  const reply =
    state?.kind === 'deletionPending'
      ? cancelAccountDeletion(phoneOrEmailAndCode, state.cancelToken)
      : checkCode(phoneOrEmailAndCode, verify);
  // Do not send the code again. Until the server responds, further calls with the same code return
  // this `reply`.
  codeChecksByPhoneOrEmailAndCode.set(phoneOrEmailAndCode, { kind: 'checking', reply });
  return reply;
}
