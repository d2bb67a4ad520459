import { apiClient } from '@/core/api';
import type { SignInReply } from './authApi';
import { abortCancellation, isAboutToEnd } from './cancellation';
import { isRefusal } from './failures';

/** By the code and what it was sent to. */
const accepted = new Map<string, SignInReply>();

/** The check that runs. */
let asked: { proof: string; answer: Promise<SignInReply> } | undefined;

/** The answer to a good code of an account that is about to end. It leads on to keeping it. */
let ending: { proof: string; answer: unknown } | undefined;

/**
 * Signs out whoever got this reply and touches nothing else: a session that lacks its moments must
 * not outlive the app. Until the app ends, the accepted code leads back into it.
 */
export function setSessionAside(reply: SignInReply): void {
  reply.storeTokens = apiClient.setTokensAside();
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

async function ask(proof: string, verify: () => Promise<SignInReply>): Promise<SignInReply> {
  const reply = await (ending?.proof === proof
    ? keepAccount(proof, ending.answer)
    : verify().catch((error: unknown) => keepAccount(proof, error)));
  ending = undefined;
  accepted.set(proof, reply);
  return reply;
}

/**
 * A code serves once. When the way in breaks off after it was accepted, or its user goes back and
 * comes again, trying the same code goes on with the answer that it got or is about to get.
 */
export async function acceptOnce(
  proof: string,
  verify: () => Promise<SignInReply>,
): Promise<SignInReply> {
  const known = accepted.get(proof);
  if (known?.storeTokens) return known;
  if (asked?.proof !== proof) asked = { proof, answer: ask(proof, verify) };
  const own = asked;
  try {
    return await own.answer;
  } finally {
    if (asked === own) asked = undefined;
  }
}
