import { reportError } from '@/core/diagnostics';
import { getChatSignal, memoizeUntilSignOut } from '@/core/events';
import type { LocalMessage } from '@/model';
import { isProgrammingError } from '../../jobs/getFailureMessage';
import { isUserMessageRecalled } from '../../recall/userRecall';
import type { ChatReplyManager } from '../run/ChatReplyManager';
import type { ReplyContext } from '../run/replyContext';
import { acceptOrRejectTransfer } from './acceptOrRejectTransfer';
import type { PendingTransfer } from './storeTransferDecision';

/**
 * Ids of the transfers that the role has accepted or rejected, or about which it is still deciding.
 * A transfer stays in this set after the decision, because other replies may still use an older copy
 * of the chat, in which the transfer is pending.
 */
const getReservedTransferIds = memoizeUntilSignOut(() => new Set<string>());

interface TransferDecisions {
  decided: PendingTransfer[];
  /** The transfers for which the request has failed. The next reply asks the role again. */
  undecided: PendingTransfer[];
  /** The recent messages of the chat, with the role's decisions. */
  recentMessages: LocalMessage[];
}

/**
 * Lets the role decide on one transfer after another, so that it knows its earlier decisions. Leaves
 * out transfers about which the role is already deciding for another reply. Never rejects.
 */
export async function decideTransfersInOrder(
  context: ReplyContext,
  transfers: readonly PendingTransfer[],
): Promise<TransferDecisions> {
  const { chat } = context.attempt;
  const chatSignal = getChatSignal(context.contact.id);
  // Reserve all transfers before the first `await`, so that no other reply decides on them.
  const reservedIds = getReservedTransferIds();
  const reserved = transfers.filter(({ message }) => !reservedIds.has(message.id));
  reserved.forEach(({ message }) => reservedIds.add(message.id));
  const decided: PendingTransfer[] = [];
  const undecided: PendingTransfer[] = [];
  let recentMessages = excludeMessagesRecalledDuringReply(chat, context.recentMessages);
  for (const transfer of reserved) {
    const { id } = transfer.message;
    const outcome = await tryToDecide({ ...context, recentMessages }, transfer, chatSignal);
    if (outcome.kind === 'decided') {
      decided.push(transfer);
      recentMessages = recentMessages.flatMap((message) =>
        message.id === id ? outcome.messages : [message],
      );
    } else {
      undecided.push(transfer);
      reservedIds.delete(id);
    }
    recentMessages = excludeMessagesRecalledDuringReply(chat, recentMessages);
  }
  return { decided, undecided, recentMessages };
}

type TransferDecisionOutcome =
  /** `messages` contains the transfer with its new status, and the role's messages about it. */
  | { kind: 'decided'; messages: LocalMessage[] }
  /** The request has failed, or was not sent, for example because the chat was cleared. */
  | { kind: 'undecided' };

/** Lets the role decide on a transfer. Never rejects. */
async function tryToDecide(
  context: ReplyContext,
  transfer: PendingTransfer,
  chatSignal: AbortSignal,
): Promise<TransferDecisionOutcome> {
  // Do not check whether the reply was cancelled. The user may have recalled the last message, but
  // still waits for the role's decision on the transfer.
  const { isHandedOver, isRoleDeleted } = context.attempt;
  if (chatSignal.aborted || isHandedOver || isRoleDeleted) return { kind: 'undecided' };
  try {
    return { kind: 'decided', messages: await acceptOrRejectTransfer(context, transfer) };
  } catch (error) {
    // Failed requests to the AI are expected, for example without a network, so only report bugs in
    // the app.
    if (isProgrammingError(error))
      reportError(error, { module: 'ai', operation: 'decideTransfer' });
    return { kind: 'undecided' };
  }
}

/**
 * Removes messages that the user has recalled during this reply, before the role had read them.
 * `messages` still contains their text, which the role must not see. Messages that were recalled
 * earlier are already marked as recalled, so they stay, and the prompt can mention the recall.
 */
const excludeMessagesRecalledDuringReply = (
  chat: ChatReplyManager,
  messages: readonly LocalMessage[],
): LocalMessage[] =>
  messages.filter((message) => !chat.isRecalled(message.id) || isUserMessageRecalled(message));
