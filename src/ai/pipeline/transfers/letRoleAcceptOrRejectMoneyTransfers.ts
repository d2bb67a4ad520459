import { reportError } from '@/core/diagnostics';
import { getChatSignal } from '@/core/events';
import type { LocalMessage } from '@/model';
import { isProgrammingError } from '../../jobs/getFailureMessage';
import { isUserMessageRecalled } from '../../recall/userRecall';
import { getPendingMoneyTransfer } from '../messageUtils';
import type { ReplyContext } from '../run/replyContext';
import {
  letRoleAcceptOrRejectMoneyTransfer,
  type PendingTransfer,
} from './letRoleAcceptOrRejectMoneyTransfer';

type PendingTransfersOutcome =
  /**
   * The user's message is a transfer, so the role's decision on the transfer is the reply. The
   * decision is stored, or another attempt has reserved the transfer and stores the decision.
   */
  | { kind: 'decided' }
  /**
   * The request for the role's decision about the user's transfer has failed. The caller tries
   * again later, so the user sees no error.
   */
  | { kind: 'postponed' }
  /**
   * The user's message is not a transfer, so the caller must still request a reply.
   * `recentMessages` contains the role's decisions about earlier transfers.
   */
  | { kind: 'unanswered'; recentMessages: LocalMessage[] };

/**
 * Lets the role accept or reject the user's pending transfers, one after another. If a decision has
 * failed earlier, the role decides again. Rejects only if the reply was cancelled.
 */
export async function letRoleAcceptOrRejectMoneyTransfers(
  context: ReplyContext,
): Promise<PendingTransfersOutcome> {
  const { attempt, contact, options } = context;
  const chatSignal = getChatSignal(contact.id);
  const pending = findPendingTransfers(context.recentMessages);
  // Reserve all transfers before the first `await`, so that no other reply decides on them.
  const reserved = pending.filter(({ message }) => attempt.chat.reserveTransfer(message.id));

  const isQuestion = ({ message }: PendingTransfer) => message.id === attempt.questionId;
  let hasDecisionOnQuestionFailed = false;
  let { recentMessages } = context;
  for (const transfer of reserved) {
    const { id } = transfer.message;
    const decisionContext = {
      ...context,
      recentMessages: excludeMessagesRecalledDuringReply(context, recentMessages),
    };
    const outcome = await tryLetRoleAcceptOrRejectTransfer(decisionContext, transfer, chatSignal);
    if (outcome.kind === 'decided') {
      recentMessages = replaceMessage(recentMessages, id, outcome.messages);
      if (isQuestion(transfer)) options.onStored?.();
      continue;
    }
    // The role has not decided on this transfer. Release the transfer, so that the next attempt can
    // ask the role again.
    attempt.chat.releaseTransfer(id);
    if (isQuestion(transfer)) hasDecisionOnQuestionFailed = outcome.kind === 'failed';
  }

  // If the role's decision has failed, the caller tries again later. But after a sign-out, or if
  // another browser tab now uses the chats (`isHandedOver`), `throwIfCancelled` must reject
  // instead.
  if (hasDecisionOnQuestionFailed && !attempt.isHandedOver) return { kind: 'postponed' };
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
 * Removes messages that the user has recalled while the role was replying, because the role has not
 * read them. Keeps messages that were recalled earlier, so that the prompt can mention the recall.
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
  /** The model was not asked, because the chat was cleared or the session has ended. */
  | { kind: 'skipped' }
  | { kind: 'failed' };

/** The returned promise never rejects: after an error, it resolves to the kind "failed". */
async function tryLetRoleAcceptOrRejectTransfer(
  context: ReplyContext,
  transfer: PendingTransfer,
  chatSignal: AbortSignal,
): Promise<TransferDecisionOutcome> {
  const { isHandedOver, isRoleDeleted } = context.attempt;
  // Do not check whether the reply was cancelled. The user may have recalled the message, but still
  // waits for the role's decision on the transfer.
  if (chatSignal.aborted || isHandedOver || isRoleDeleted) return { kind: 'skipped' };
  try {
    return {
      kind: 'decided',
      messages: await letRoleAcceptOrRejectMoneyTransfer(context, transfer),
    };
  } catch (error) {
    // Failures of the model are logged already, so only report bugs in the app.
    if (isProgrammingError(error)) {
      reportError(error, { module: 'ai', operation: 'decideTransfer' });
    }
    return { kind: 'failed' };
  }
}
