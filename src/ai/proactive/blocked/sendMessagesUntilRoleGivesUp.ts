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
 * Sends the messages of a blocked role, with random delays, until `flow.maxAttempts` is reached.
 * Rejects with an `AbortedError` if the flow is cancelled during a delay.
 */
export async function sendMessagesUntilRoleGivesUp(
  contact: Contact,
  flow: BlockedFlow,
  sendMessage: SendReactionToBlockFunction,
): Promise<void> {
  const { signal } = flow.controller;
  const { startedAt, maxAttempts } = flow;
  let delayRange = FIRST_MESSAGE_DELAY;
  // A role's first message about a new block always expresses surprise. So leave out
  // `blockAttempts`, which would change the tone if the flow continues from stored progress.
  let role: BlockedRoleWithMessageCount = contact;
  do {
    await delay(rand(delayRange), signal);
    await sendMessage(role, BlockedMessageType.AWARE);
    // If the flow was cancelled in the meantime, its stored progress must stay deleted.
    if (signal.aborted) return;
    flow.attempts += 1;
    saveFlow(contact.id, flow.attempts, startedAt, maxAttempts);
    delayRange = RANDOM_MESSAGE_DELAY;
    role = { ...contact, blockAttempts: flow.attempts, blockMaxAttempts: maxAttempts };
  } while (flow.attempts < maxAttempts);
}
