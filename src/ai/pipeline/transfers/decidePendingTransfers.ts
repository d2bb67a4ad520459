import type { LocalMessage } from '@/model';
import { getPendingMoneyTransfer } from '../messageUtils';
import type { ReplyContext } from '../run/replyContext';
import { decideTransfersInOrder } from './decideTransfersInOrder';
import type { PendingTransfer } from './storeTransferDecision';

type PendingTransfersOutcome =
  /**
   * The user's message is not a transfer, so the caller must still request a reply.
   * `recentMessages` contains the role's decisions about earlier transfers.
   */
  | { kind: 'unanswered'; recentMessages: LocalMessage[] }
  /**
   * The user's message is a transfer, so it gets a decision instead of a reply. Another call may
   * still be requesting the decision. If that request fails, the role decides before its next
   * reply.
   */
  | { kind: 'decided' }
  /**
   * The user's message is a transfer, but there is no decision, for example because the request has
   * failed. The caller tries again later, so the user sees no error.
   */
  | { kind: 'postponed' };

/**
 * Lets the role decide on the user's pending transfers before it replies. The promise rejects only
 * if the reply was cancelled.
 */
export async function decidePendingTransfers(
  context: ReplyContext,
): Promise<PendingTransfersOutcome> {
  const { attempt, options } = context;
  const transfers = findPendingTransfers(context.recentMessages);
  const question = transfers.find(({ message }) => message.id === attempt.questionId);
  const { decided, undecided, recentMessages } = await decideTransfersInOrder(context, transfers);
  if (!question) {
    attempt.throwIfCancelled();
    return { kind: 'unanswered', recentMessages };
  }
  if (undecided.includes(question)) return { kind: 'postponed' };
  // Call `onStored` only if this call has stored the decision. If another call has requested the
  // decision, it may not be stored yet.
  if (decided.includes(question)) options.onStored?.();
  return { kind: 'decided' };
}

const findPendingTransfers = (messages: readonly LocalMessage[]): PendingTransfer[] =>
  messages.flatMap((message) => {
    const action = getPendingMoneyTransfer(message);
    return action ? [{ message, action }] : [];
  });
