import type { SignInDetailsWithTokens } from './authApi';
import { cancelDeletionAndSignIn, getCancelDeletionToken } from './cancelDeletion';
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

/** The states of the codes that the server is checking or has accepted, by `phoneOrEmailAndCode`. */
const codeChecksByPhoneOrEmailAndCode = new Map<string, SignInCodeCheck>();

/** Cancels the deletion of the account and signs the user in. */
async function cancelAccountDeletion(
  phoneOrEmailAndCode: string,
  cancelToken: string,
): Promise<SignInDetailsWithTokens> {
  try {
    const reply = await cancelDeletionAndSignIn(cancelToken);
    codeChecksByPhoneOrEmailAndCode.set(phoneOrEmailAndCode, { kind: 'accepted', reply });
    return reply;
  } catch (error) {
    // If the server has rejected the token, delete the token. Otherwise, keep the token, so that
    // the user can try again with the same code.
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
 * Sends the code to the server with `verify`. If the account is scheduled for deletion, cancels the
 * deletion.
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
    const cancelToken = getCancelDeletionToken(error);
    if (cancelToken) return cancelAccountDeletion(phoneOrEmailAndCode, cancelToken);
    codeChecksByPhoneOrEmailAndCode.delete(phoneOrEmailAndCode);
    throw error;
  }
}

/**
 * Checks a code with `verify`, but sends each code only once. If the server has already accepted
 * the code, resolves to the earlier response. If the code is being checked, waits for that request.
 */
export function verifyCodeOrReuseResponse(
  phoneOrEmailAndCode: string,
  verify: () => Promise<SignInDetailsWithTokens>,
): Promise<SignInDetailsWithTokens> {
  const state = codeChecksByPhoneOrEmailAndCode.get(phoneOrEmailAndCode);
  if (state?.kind === 'checking') return state.reply;
  // An earlier response can be used again only if its tokens are not stored yet. After a complete
  // sign-in, the server must check the code again.
  if (state?.kind === 'accepted' && state.reply.tokens.isUnstored) {
    return Promise.resolve(state.reply);
  }
  const reply =
    state?.kind === 'deletionPending'
      ? cancelAccountDeletion(phoneOrEmailAndCode, state.cancelToken)
      : checkCode(phoneOrEmailAndCode, verify);
  // `cancelAccountDeletion` or `checkCode` replaces this state when the server responds.
  codeChecksByPhoneOrEmailAndCode.set(phoneOrEmailAndCode, { kind: 'checking', reply });
  return reply;
}
