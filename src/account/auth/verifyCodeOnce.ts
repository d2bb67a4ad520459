import type { SignInReply } from './authApi';
import { isDeletionPending, keepAccount } from './cancellation';
import { isRejectedRequest } from './failures';

/*
 * The server accepts each code only once. If the sign-in fails after that, or the user goes back
 * and returns, the same code must still work. So this module remembers, by code and address, what
 * the server has said. `codeKey` is the code together with the e-mail address or phone number that
 * it was sent to.
 */

const acceptedSignIns = new Map<string, SignInReply>();

/** The request that is checking a code now. */
let pendingCheck: { codeKey: string; reply: Promise<SignInReply> } | undefined;

/**
 * The server's response to a correct code whose account is about to be deleted. It holds what is
 * needed to keep the account, so it is remembered until that has worked.
 */
let pendingDeletion: { codeKey: string; response: unknown } | undefined;

/**
 * Keeps an account that is about to be deleted. Rejects with the response if it is another failure.
 */
async function keepAccountForCode(codeKey: string, response: unknown): Promise<SignInReply> {
  pendingDeletion = isDeletionPending(response) ? { codeKey, response } : undefined;
  try {
    return await keepAccount(response);
  } catch (error) {
    // Another attempt with the same response would be refused, too.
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
    reply = await keepAccountForCode(codeKey, pendingDeletion.response);
  } else {
    reply = await verify().catch((error: unknown) => keepAccountForCode(codeKey, error));
  }
  pendingDeletion = undefined;
  acceptedSignIns.set(codeKey, reply);
  return reply;
}

/**
 * Checks a code with `verify`. If the server has accepted the code before, resolves to that reply
 * instead. If the same code is being checked already, waits for that request.
 */
export async function verifyCodeOnce(
  codeKey: string,
  verify: () => Promise<SignInReply>,
): Promise<SignInReply> {
  const accepted = acceptedSignIns.get(codeKey);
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
