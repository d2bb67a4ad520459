import type { SignInReply } from './authApi';
import { cancelDeletionAndSignIn, isDeletionPending } from './cancellation';
import { isRejectedRequest } from './failures';

/*
 * The server accepts each code only once. But the user may need the same code again, if the sign-in
 * fails after the code was accepted, or after leaving the page. So this module stores the server's
 * response for each code. `codeKey` consists of the e-mail address or phone number and the code.
 */

const signInRepliesByCode = new Map<string, SignInReply>();

/** The request in flight that checks a code. */
let pendingCheck: { codeKey: string; reply: Promise<SignInReply> } | undefined;

/**
 * The server's response to a correct code for an account that is scheduled for deletion. The
 * response contains the token that cancels the deletion, so it is kept until that has succeeded.
 */
let pendingDeletion: { codeKey: string; response: unknown } | undefined;

/**
 * If the error response says that the account is scheduled for deletion, cancels the deletion and
 * signs the user in. For other errors, rejects with the response.
 */
async function cancelDeletionForCode(codeKey: string, response: unknown): Promise<SignInReply> {
  pendingDeletion = isDeletionPending(response) ? { codeKey, response } : undefined;
  try {
    return await cancelDeletionAndSignIn(response);
  } catch (error) {
    // Delete the stored response, because the server would reject its token again.
    if (isRejectedRequest(error)) pendingDeletion = undefined;
    throw error;
  }
}

async function checkCode(
  codeKey: string,
  verify: () => Promise<SignInReply>,
): Promise<SignInReply> {
  let reply: SignInReply;
  if (pendingDeletion?.codeKey === codeKey) {
    reply = await cancelDeletionForCode(codeKey, pendingDeletion.response);
  } else {
    reply = await verify().catch((error: unknown) => cancelDeletionForCode(codeKey, error));
  }
  pendingDeletion = undefined;
  signInRepliesByCode.set(codeKey, reply);
  return reply;
}

/**
 * Checks a code with `verify`. Resolves to the earlier reply if the server has already accepted the
 * code. If the same code is being checked, waits for that request.
 */
export async function verifyCodeOnce(
  codeKey: string,
  verify: () => Promise<SignInReply>,
): Promise<SignInReply> {
  const accepted = signInRepliesByCode.get(codeKey);
  if (accepted?.tokens.canBeStored) return accepted;
  if (pendingCheck?.codeKey !== codeKey) {
    pendingCheck = { codeKey, reply: checkCode(codeKey, verify) };
  }
  const check = pendingCheck;
  try {
    return await check.reply;
  } finally {
    if (pendingCheck === check) pendingCheck = undefined;
  }
}
