import { apiClient } from '@/core/api';
import { getUserId } from '@/core/profile';
import type { SignInReply } from './authApi';
import { abortCancellation, isAboutToEnd } from './cancellation';
import { isRefusal } from './failures';

interface AcceptedCode {
  proof: string;
  reply: SignInReply;
  /** There while its session is set aside. */
  putTokensBack?: () => void;
}

let accepted: AcceptedCode | undefined;

/** The answer to a good code of an account that is about to end. It leads on to keeping it. */
let ending: { proof: string; answer: unknown } | undefined;

/**
 * Signs out whoever got this reply and touches nothing else: a session that lacks its moments must
 * not outlive the app. Until the app ends, the accepted code leads back into it.
 */
export function setSessionAside(reply: SignInReply): void {
  const putTokensBack = apiClient.setTokensAside();
  if (accepted?.reply === reply) accepted = { ...accepted, putTokensBack };
}

function resumeSession({ proof, reply, putTokensBack }: AcceptedCode): boolean {
  if (!apiClient.getToken() && putTokensBack) {
    putTokensBack();
    accepted = { proof, reply };
    return true;
  }
  return !!apiClient.getToken() && getUserId() === reply.profile.uid;
}

async function keepAccount(proof: string, answer: unknown): Promise<SignInReply> {
  ending = isAboutToEnd(answer) ? { proof, answer } : undefined;
  try {
    return await abortCancellation(answer);
  } catch (error) {
    if (isRefusal(error)) ending = undefined;
    throw error;
  }
}

/**
 * A code serves once. When the way in breaks off after it was accepted, trying the same code
 * again goes on with the answer that it got.
 */
export async function acceptOnce(
  proof: string,
  verify: () => Promise<SignInReply>,
): Promise<SignInReply> {
  if (accepted?.proof === proof && resumeSession(accepted)) return accepted.reply;
  const reply = await (ending?.proof === proof
    ? keepAccount(proof, ending.answer)
    : verify().catch((error: unknown) => keepAccount(proof, error)));
  ending = undefined;
  accepted = { proof, reply };
  return reply;
}
