import { reportError } from '@/core/diagnostics';
import { getChatSignal } from '@/core/events';
import type { LocalMessage } from '@/model';
import { isProgrammingError } from '../../jobs/getFailureMessage';
import { isUserMessageRecalled } from '../../recall/userRecall';
import { parsePendingTransfer } from '../messageUtils';
import type { ReplyContext } from '../run/replyContext';
import { letRoleDecideTransfer, type PendingTransfer } from './letRoleDecideTransfer';

type PendingTransfersOutcome =
  /**
   * The user's message is a transfer and needs no further request. The role has accepted or
   * rejected the transfer, or another run is already requesting the role's decision.
   */
  | { kind: 'decided' }
  /**
   * The user's message is a transfer, but the request for the role's decision has failed. The user
   * sees no error, since the caller repeats the request.
   */
  | { kind: 'postponed' }
  /**
   * The user's message is not a transfer, and still needs a reply. `recentMessages` includes the
   * decisions on earlier transfers.
   */
  | { kind: 'unanswered'; recentMessages: LocalMessage[] };

/**
 * Lets the role accept or reject the user's pending transfers, one after another: a transfer that
 * the user has just sent, and earlier transfers for which the decision has failed. Rejects only if
 * the reply was cancelled.
 */
export async function letRoleDecidePendingTransfers(
  context: ReplyContext,
): Promise<PendingTransfersOutcome> {
  const { run, contact, options } = context;
  const chatSignal = getChatSignal(contact.id);
  const pending = findPendingTransfers(context.recentMessages);
  // Reserve all transfers before the first `await`, so that no other reply decides on them.
  const reserved = pending.filter(({ message }) => run.chat.reserveTransfer(message.id));

  let { recentMessages } = context;
  const outcomes = new Map<string, TransferDecisionOutcome>();
  for (const transfer of reserved) {
    const { id } = transfer.message;
    const decisionContext = {
      ...context,
      recentMessages: removeNewlyRecalledMessages(context, recentMessages),
    };
    const outcome = await tryDecideTransfer(decisionContext, transfer, chatSignal);
    outcomes.set(id, outcome);
    if (outcome.kind === 'decided') {
      recentMessages = recentMessages.flatMap((message) =>
        message.id === id ? outcome.messages : [message],
      );
      if (id === run.questionId) options.onStored?.();
    } else {
      // The role decides on the transfer before its next reply.
      run.chat.releaseTransfer(id);
    }
  }

  const question = pending.find(({ message }) => message.id === run.questionId);
  const hasQuestionFailed = question && outcomes.get(question.message.id)?.kind === 'failed';
  if (hasQuestionFailed && !run.isHandedOver) return { kind: 'postponed' };
  run.throwIfCancelled();
  return question ? { kind: 'decided' } : { kind: 'unanswered', recentMessages };
}

const findPendingTransfers = (messages: readonly LocalMessage[]): PendingTransfer[] =>
  messages.flatMap((message) => {
    const action = parsePendingTransfer(message);
    return action ? [{ message, action }] : [];
  });

/**
 * Removes messages that the user has recalled since the reply was requested, for example during the
 * previous decision, because the role has not read them. Messages that were recalled earlier stay:
 * the prompt does not quote them, but says that the user has recalled something.
 */
const removeNewlyRecalledMessages = (
  { run }: ReplyContext,
  messages: readonly LocalMessage[],
): LocalMessage[] =>
  messages.filter((message) => !run.chat.isRecalled(message.id) || isUserMessageRecalled(message));

type TransferDecisionOutcome =
  /** `messages` are the updated transfer and the role's comments. */
  | { kind: 'decided'; messages: LocalMessage[] }
  /** The model was not asked, because the chat was cleared or the session has ended. */
  | { kind: 'skipped' }
  | { kind: 'failed' };

/** Lets the role decide on a transfer. Never rejects. */
async function tryDecideTransfer(
  context: ReplyContext,
  transfer: PendingTransfer,
  chatSignal: AbortSignal,
): Promise<TransferDecisionOutcome> {
  const { isHandedOver, isRoleDeleted } = context.run;
  // Do not check whether the reply was cancelled: if the user has recalled the message that the
  // reply answers, the role still has to decide on the transfers.
  if (chatSignal.aborted || isHandedOver || isRoleDeleted) return { kind: 'skipped' };
  try {
    return { kind: 'decided', messages: await letRoleDecideTransfer(context, transfer) };
  } catch (error) {
    // Failures of the model are logged already, so only report bugs in the app.
    if (isProgrammingError(error)) {
      reportError(error, { module: 'ai', operation: 'decideTransfer' });
    }
    return { kind: 'failed' };
  }
}
