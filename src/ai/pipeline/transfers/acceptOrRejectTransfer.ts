import { atomStore, configAtom } from '@/core/state';
import type { LocalMessage } from '@/model';
import { updateRoleStatusAndSendAnalytics } from '../effects/replyEffects';
import { formatMessagesAsLines, getMessagesKnownToRole } from '../run/messagesKnownToRole';
import type { ReplyContext } from '../run/replyContext';
import { showReply } from '../run/showReply';
import { storeTransferDecision, type PendingTransfer } from './storeTransferDecision';
import { getTransferDecision } from './transferDecision';

/**
 * Lets the role accept or reject a transfer, and shows the decision. Resolves to the user's updated
 * message, followed by the role's messages. Rejects if the request fails or was cancelled.
 */
export async function acceptOrRejectTransfer(
  context: ReplyContext,
  pendingTransfer: PendingTransfer,
): Promise<LocalMessage[]> {
  const { askModel, attempt, callbacks, chat, contact, syncMultipleMessages } = context;
  attempt.throwIfCancelled();
  chat.screens.markRead();
  const decision = await attempt.rejectIfCancelled(
    getTransferDecision(
      contact,
      pendingTransfer.transfer,
      formatMessagesAsLines(getMessagesKnownToRole(context)),
      atomStore.get(configAtom),
      'transfer',
      askModel,
    ),
  );
  // Update the user's balance, because the model's answer costs money.
  callbacks.refetchAssets?.();

  const { updatedTransfer, replies, replyActions } = await storeTransferDecision(
    context,
    pendingTransfer,
    decision,
  );
  // If the session has ended, the next session or the other browser tab shows and uploads the
  // stored decision.
  attempt.throwIfCancelled();
  // Use no `await` below. Otherwise, the decision could be cancelled after a part of it has taken
  // effect.
  updateRoleStatusAndSendAnalytics(replyActions, contact);
  chat.screens.replaceMessage(updatedTransfer);
  void syncMultipleMessages([updatedTransfer, ...replies]);
  showReply(context);
  return [updatedTransfer, ...replies];
}
