import { reportError } from '@/core/diagnostics';
import { getChatSignal, memoizeUntilSignOut } from '@/core/events';
import type { LocalMessage } from '@/model';
import { isProgrammingError } from '../../jobs/getFailureMessage';
import { isUserMessageRecalled } from '../../recall/userRecall';
import type { ReplyContext } from '../run/replyContext';
import { acceptOrRejectTransfer } from './acceptOrRejectTransfer';
import type { PendingTransfer } from './storeTransferDecision';

/**
 * Ids of the transfers that the role has decided on or is deciding on. Decided transfers stay in
 * this set, because other replies may use an older copy of the chat, in which they are pending.
 */
const getReservedTransferIds = memoizeUntilSignOut(() => new Set<string>());

type TransferStatus =
  | 'decided'
  /** The role has not decided, for example because the request has failed. */
  | 'pending'
  /** Another call of `decideTransfersInOrder` has requested the decision. */
  | 'reserved';

interface TransferDecisions {
  /** The status of each transfer, by message id. */
  statuses: Map<string, TransferStatus>;
  /** The chat's recent messages, with the updated transfers and the role's comments on them. */
  recentMessages: LocalMessage[];
}

/**
 * Lets the role decide on one transfer after another, so that it knows its earlier decisions. Never
 * rejects.
 */
export async function decideTransfersInOrder(
  context: ReplyContext,
  transfers: readonly PendingTransfer[],
): Promise<TransferDecisions> {
  const chatSignal = getChatSignal(context.contact.id);
  const reservedIds = getReservedTransferIds();
  const statuses = new Map<string, TransferStatus>();
  for (const { message } of transfers) {
    statuses.set(message.id, reservedIds.has(message.id) ? 'reserved' : 'pending');
    // Reserve all transfers before the first `await`, so that no other reply decides on them.
    reservedIds.add(message.id);
  }

  let recentMessages = excludeMessagesRecalledDuringReply(context, context.recentMessages);
  for (const transfer of transfers) {
    const { id } = transfer.message;
    if (statuses.get(id) === 'reserved') continue;
    const decision = await tryToDecide({ ...context, recentMessages }, transfer, chatSignal);
    if (decision) {
      statuses.set(id, 'decided');
      recentMessages = recentMessages.flatMap((one) => (one.id === id ? decision : [one]));
    } else {
      reservedIds.delete(id);
    }
    recentMessages = excludeMessagesRecalledDuringReply(context, recentMessages);
  }
  return { statuses, recentMessages };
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
  if (chatSignal.aborted) return undefined;
  try {
    // Use a separate attempt, because the user still waits for the decision if the reply is
    // cancelled, for example because the user has recalled the last message.
    return await context.chat.run((attempt) =>
      acceptOrRejectTransfer({ ...context, attempt }, transfer),
    );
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
  { chat }: ReplyContext,
  messages: readonly LocalMessage[],
): LocalMessage[] =>
  messages.filter((message) => !chat.isRecalled(message.id) || isUserMessageRecalled(message));
