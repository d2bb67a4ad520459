import type { Contact } from '@/model';
import {
  BlockedMessageType,
  FIRST_MESSAGE_DELAY,
  RANDOM_MESSAGE_DELAY,
  type BlockedFlow,
  type BlockedRoleWithMessageCount,
  type SendReactionToBlockFunction,
} from './blockedFlow';
import { delay, rand } from './randomDelays';
import { saveFlow } from './storedFlowProgress';

/**
 * Sends one message of a blocked role after another, with random delays, until the role gives up
 * (`flow.maxAttempts`) or the flow is cancelled. Stores the progress after each message. Rejects
 * with an `AbortedError` if the flow is cancelled between two messages.
 */
export async function sendMessagesUntilRoleGivesUp(
  contact: Contact,
  flow: BlockedFlow,
  sendMessage: SendReactionToBlockFunction,
): Promise<void> {
  const { signal } = flow.controller;

  const sendAndCount = async (role: BlockedRoleWithMessageCount): Promise<void> => {
    await sendMessage(role, BlockedMessageType.AWARE);
    flow.attempts += 1;
    // If the flow was cancelled in the meantime, its progress is already deleted.
    if (!signal.aborted) saveFlow(contact.id, flow.attempts, flow.startedAt, flow.maxAttempts);
  };

  await delay(rand(FIRST_MESSAGE_DELAY), signal);
  await sendAndCount(contact);
  while (flow.attempts < flow.maxAttempts && !signal.aborted) {
    await delay(rand(RANDOM_MESSAGE_DELAY), signal);
    const { attempts: blockAttempts, maxAttempts: blockMaxAttempts } = flow;
    await sendAndCount({ ...contact, blockAttempts, blockMaxAttempts });
  }
}
