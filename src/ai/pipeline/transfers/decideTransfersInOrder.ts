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
 * Ids of the transfers that the role has decided on or is deciding on. Decided transfers stay in
 * this set, because other replies may use an older copy of the chat, in which they are pending.
 */
const getReservedTransferIds = memoizeUntilSignOut(() => new Set<string>());

/**
 * The role's decisions on several transfers. `decided` and `undecided` leave out transfers that an
 * earlier call of `decideTransfersInOrder` has handled or is still handling.
 */
interface TransferDecisions {
  decided: PendingTransfer[];
  /** The transfers that are still pending, for example after a failed request. */
  undecided: PendingTransfer[];
  /** The chat's recent messages, with the updated transfers and the role's comments on them. */
  recentMessages: LocalMessage[];
}

/**
 * Lets the role decide on one transfer after another, so that it knows its earlier decisions. Skips
 * transfers that another reply has reserved. Never rejects.
 */
export async function decideTransfersInOrder(
  context: ReplyContext,
  transfers: readonly PendingTransfer[],
): Promise<TransferDecisions> {
  const { chat } = context.attempt;
  const chatSignal = getChatSignal(context.contact.id);
  // Reserve all transfers before the first `await`, so that no other reply decides on them.
  const reservedIds = getReservedTransferIds();
  const transfersToDecide = transfers.filter(({ message }) => !reservedIds.has(message.id));
  transfersToDecide.forEach(({ message }) => reservedIds.add(message.id));

  const decided: PendingTransfer[] = [];
  const undecided: PendingTransfer[] = [];
  let { recentMessages } = context;
  for (const transfer of transfersToDecide) {
    const { id } = transfer.message;
    recentMessages = excludeMessagesRecalledDuringReply(chat, recentMessages);
    const decision = await tryToDecide({ ...context, recentMessages }, transfer, chatSignal);
    if (decision) {
      decided.push(transfer);
      recentMessages = recentMessages.flatMap((message) =>
        message.id === id ? decision : [message],
      );
    } else {
      undecided.push(transfer);
      reservedIds.delete(id);
    }
  }
  return {
    decided,
    undecided,
    recentMessages: excludeMessagesRecalledDuringReply(chat, recentMessages),
  };
}

/**
 * Lets the role decide on a transfer. Resolves to the updated transfer, followed by the role's
 * messages about it, or to undefined after a failure or a cancellation. Never rejects.
 */
async function tryToDecide(
  context: ReplyContext,
  transfer: PendingTransfer,
  chatSignal: AbortSignal,
): Promise<LocalMessage[] | undefined> {
  // Do not check whether the reply was cancelled. The user may have recalled the last message, but
  // still waits for the role's decision on the transfer.
  const { isHandedOver, isRoleDeleted } = context.attempt;
  if (chatSignal.aborted || isHandedOver || isRoleDeleted) return undefined;
  try {
    return await acceptOrRejectTransfer(context, transfer);
  } catch (error) {
    // Failed requests to the AI are expected, for example without a network, so only report bugs in
    // the app.
    if (isProgrammingError(error)) {
      reportError(error, { module: 'ai', operation: 'decideTransfer' });
    }
    return undefined;
  }
}

/**
 * Removes messages that the user recalled before the role read them, because `messages` still
 * contains their text. Messages marked as recalled stay, so that the prompt can mention the recall.
 */
const excludeMessagesRecalledDuringReply = (
  chat: ChatReplyManager,
  messages: readonly LocalMessage[],
): LocalMessage[] =>
  messages.filter((message) => !chat.isRecalled(message.id) || isUserMessageRecalled(message));
