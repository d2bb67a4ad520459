import { reportError } from '@/core/diagnostics';
import { getChatSignal } from '@/core/events';
import type { LocalMessage } from '@/model';
import { isProgrammingError } from '../../jobs/getFailureMessage';
import { isUserMessageRecalled } from '../../recall/userRecall';
import { getPendingMoneyTransfer } from '../messageUtils';
import type { ReplyContext } from '../run/replyContext';
import { acceptOrRejectTransfer, type PendingTransfer } from './acceptOrRejectTransfer';

type PendingTransfersOutcome =
  /**
   * The user's message is a transfer, so the role's decision on the transfer is the reply. The
   * decision is already stored, or another reply in progress is requesting it.
   */
  | { kind: 'decided' }
  /**
   * The user's message is a transfer, but there is no decision, for example because the request has
   * failed. The caller tries again later, so the user sees no error.
   */
  | { kind: 'postponed' }
  /**
   * The user's message is not a transfer, so the caller must still request a reply.
   * `recentMessages` contains the role's decisions about earlier transfers.
   */
  | { kind: 'unanswered'; recentMessages: LocalMessage[] };

/**
 * Lets the role accept or reject the user's pending transfers, one after another. If an earlier
 * request for a decision has failed, asks the role again. The promise rejects only if the reply was
 * cancelled.
 */
export async function decidePendingTransfers(
  context: ReplyContext,
): Promise<PendingTransfersOutcome> {
  const { attempt, contact, options } = context;
  const chatSignal = getChatSignal(contact.id);
  const pending = findPendingTransfers(context.recentMessages);
  // Reserve all transfers before the first `await`, so that no other reply decides on them.
  const reserved = pending.filter(({ message }) => attempt.chat.reserveTransfer(message.id));

  const isQuestion = ({ message }: PendingTransfer) => message.id === attempt.questionId;
  let isQuestionUndecided = false;
  let { recentMessages } = context;
  for (const transfer of reserved) {
    const decisionContext = {
      ...context,
      recentMessages: excludeMessagesRecalledDuringReply(context, recentMessages),
    };
    const outcome = await attemptTransferDecision(decisionContext, transfer, chatSignal);
    if (outcome.kind === 'decided') {
      recentMessages = replaceMessage(recentMessages, transfer.message.id, outcome.messages);
      if (isQuestion(transfer)) options.onStored?.();
    } else if (isQuestion(transfer)) {
      isQuestionUndecided = true;
    }
  }

  // If the role has not decided on the user's message, the caller tries again later. If the session
  // has ended (`isHandedOver`), the next session or another browser tab tries again instead, so
  // `throwIfCancelled` throws.
  if (isQuestionUndecided && !attempt.isHandedOver) return { kind: 'postponed' };
  attempt.throwIfCancelled();
  return pending.some(isQuestion) ? { kind: 'decided' } : { kind: 'unanswered', recentMessages };
}

const replaceMessage = (
  messages: readonly LocalMessage[],
  id: string,
  replacements: readonly LocalMessage[],
): LocalMessage[] => messages.flatMap((message) => (message.id === id ? replacements : [message]));

const findPendingTransfers = (messages: readonly LocalMessage[]): PendingTransfer[] =>
  messages.flatMap((message) => {
    const action = getPendingMoneyTransfer(message);
    return action ? [{ message, action }] : [];
  });

/**
 * Removes messages that the user has recalled during this reply, before the role had read them.
 * `messages` still contains their text, which the role must not see. Messages that were recalled
 * earlier are already marked as recalled, so they stay, and the prompt can mention the recall.
 */
const excludeMessagesRecalledDuringReply = (
  { attempt }: ReplyContext,
  messages: readonly LocalMessage[],
): LocalMessage[] =>
  messages.filter(
    (message) => !attempt.chat.isRecalled(message.id) || isUserMessageRecalled(message),
  );

type TransferDecisionOutcome =
  /** `messages` contains the transfer with its new status, and the role's comments. */
  | { kind: 'decided'; messages: LocalMessage[] }
  /** The request has failed, or was not sent, for example because the chat was cleared. */
  | { kind: 'undecided' };

/**
 * Lets the role decide on a transfer that `reserveTransfer` has reserved for this reply. If there
 * is no decision, releases the transfer, so that the next reply can ask the role again. Never
 * rejects.
 */
async function attemptTransferDecision(
  context: ReplyContext,
  transfer: PendingTransfer,
  chatSignal: AbortSignal,
): Promise<TransferDecisionOutcome> {
  const { chat, isHandedOver, isRoleDeleted } = context.attempt;
  // Do not check whether the reply was cancelled. The user may have recalled the message, but still
  // waits for the role's decision on the transfer.
  const canDecide = !chatSignal.aborted && !isHandedOver && !isRoleDeleted;
  try {
    if (canDecide)
      return { kind: 'decided', messages: await acceptOrRejectTransfer(context, transfer) };
  } catch (error) {
    // Failed requests to the AI are expected, for example without a network, so only report bugs in
    // the app.
    if (isProgrammingError(error)) {
      reportError(error, { module: 'ai', operation: 'decideTransfer' });
    }
  }
  chat.releaseTransfer(transfer.message.id);
  return { kind: 'undecided' };
}
