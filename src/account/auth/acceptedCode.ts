import { apiClient } from '@/core/api';
import { getUserId } from '@/core/profile';
import type { SignInReply } from './authApi';

let accepted: { proof: string; reply: SignInReply } | undefined;

/**
 * A code serves once. When the way in breaks off after it was accepted, trying the same code
 * again goes on with the answer that it got.
 */
export async function acceptOnce(
  proof: string,
  verify: () => Promise<SignInReply>,
): Promise<SignInReply> {
  const isStillIn = !!apiClient.getToken() && getUserId() === accepted?.reply.profile.uid;
  if (accepted?.proof === proof && isStillIn) return accepted.reply;
  const reply = await verify();
  accepted = { proof, reply };
  return reply;
}
