import { atomStore, configAtom } from '@/core/state';
import type { LocalMessage, TransferMessageContent } from '@/model';
import { updateRoleStatusAndSendAnalytics } from '../effects/replyEffects';
import { ReplyAttempt } from '../run/ReplyAttempt';
import {
  formatMessagesAsLines,
  getMessagesKnownToRole,
  type ReplyContext,
} from '../run/replyContext';
import { showReply } from '../run/showReply';
import {
  storeTransferDecision,
  type PendingTransfer,
  type StoredTransferDecision,
} from './storeTransferDecision';
import { getTransferDecision, type TransferDecision } from './transferDecision';

/**
 * Lets the role accept or reject a transfer. Resolves to the user's updated message, followed by
 * the role's messages. The promise rejects if the request fails, the chat is cleared, the role is
 * deleted or the session ends.
 */
export async function acceptOrRejectTransfer(
  replyContext: ReplyContext,
  transfer: PendingTransfer,
): Promise<LocalMessage[]> {
  // Use a separate attempt, so that cancelling the role's reply does not cancel the decision on the
  // transfer. The role's comments on the transfer may still be appearing while the model already
  // writes the reply.
  const { chat } = replyContext.attempt;
  const attempt = new ReplyAttempt(chat, replyContext.contact.id);
  const context = { ...replyContext, attempt };
  chat.start(attempt);
  try {
    chat.screens.markRead();
    const decision = await attempt.rejectIfCancelled(askForDecision(context, transfer.action));
    context.callbacks.refetchAssets?.();
    const storedDecision = await storeTransferDecision(context, transfer, decision);
    // If the attempt was cancelled, do not show the decision. The next session, or the browser tab
    // that has taken over the chats, shows and uploads the decision if it is still stored.
    attempt.throwIfCancelled();
    showDecision(context, storedDecision);
    return [storedDecision.updatedTransfer, ...storedDecision.replies];
  } finally {
    // While the role's messages are appearing, this does nothing, and the attempt ends after the
    // last message.
    chat.finishUnlessDisplaying(attempt.id);
  }
}

const askForDecision = (
  context: ReplyContext,
  transfer: TransferMessageContent,
): Promise<TransferDecision> =>
  getTransferDecision(
    context.contact,
    transfer,
    formatMessagesAsLines(getMessagesKnownToRole(context)),
    atomStore.get(configAtom),
    'transfer',
    context.askModel,
  );

/**
 * Synchronous, because the decision could otherwise be cancelled after only a part of it has taken
 * effect.
 */
function showDecision(
  context: ReplyContext,
  { updatedTransfer, replies, replyActions }: StoredTransferDecision,
): void {
  updateRoleStatusAndSendAnalytics(replyActions, context.contact);
  context.attempt.chat.screens.replaceMessage(updatedTransfer);
  void context.syncMultipleMessages([updatedTransfer, ...replies]);
  showReply(context, replies);
}
