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
 * Lets the role decide on the user's pending transfers before it replies. Rejects only if the reply
 * was cancelled and the user's message is not a transfer.
 */
export async function decidePendingTransfers(
  context: ReplyContext,
): Promise<PendingTransfersOutcome> {
  const { attempt, options, question } = context;
  const transfers = findPendingTransfers(context.recentMessages);
  const { statuses, recentMessages } = await decideTransfersInOrder(context, transfers);
  const questionStatus = question.id ? statuses.get(question.id) : undefined;
  switch (questionStatus) {
    case undefined:
      attempt.throwIfCancelled();
      return { kind: 'unanswered', recentMessages };
    case 'decided':
      options.onStored?.();
      return { kind: 'decided' };
    case 'reserved':
      // Do not call `onStored`, because the decision may not be stored yet.
      return { kind: 'decided' };
    case 'pending':
      return { kind: 'postponed' };
  }
}

const findPendingTransfers = (messages: readonly LocalMessage[]): PendingTransfer[] =>
  messages.flatMap((message) => {
    const transfer = getPendingMoneyTransfer(message);
    return transfer ? [{ message, transfer }] : [];
  });
