import { getServerTime } from '@/core/api/serverTime';
import { logger } from '@/core/diagnostics';
import { atomStore, configAtom } from '@/core/state';
import type { LocalMessage, TransferAction } from '@/model';
import { applyMessageChange } from '@/store';
import { writeMessages } from '@/store/sync';
import { convertTextToVoice } from '../../reply/replyBehaviours';
import { addMessageIds } from '../delivery/replyMessageIds';
import { updateRoleStatusAndSendAnalytics } from '../effects/replyEffects';
import { displayReplyMessages } from '../run/deliverReply';
import {
  formatMessagesAsLines,
  getMessagesKnownToRole,
  type ReplyContext,
} from '../run/replyContext';
import { ReplyAttempt } from '../run/ReplyAttempt';
import { getTransferDecision } from './transferDecision';

/** A transfer from the user on which the role has not decided yet. */
export interface PendingTransfer {
  message: LocalMessage;
  action: TransferAction;
}

/**
 * Lets the role accept or reject a transfer, and comment on it. Stores and shows the result.
 * Resolves to the updated transfer and the role's comments. Rejects if the model fails or the reply
 * was cancelled.
 */
export async function letRoleDecideTransfer(
  replyContext: ReplyContext,
  { message, action }: PendingTransfer,
): Promise<LocalMessage[]> {
  const { contact, input, recentMessages } = replyContext;
  const { chat } = replyContext.attempt;
  // Use a separate `ReplyAttempt` for the decision, because its messages may still be appearing
  // while the model already writes the reply. Cancelling the reply does not cancel the decision.
  const decisionAttempt = new ReplyAttempt(chat, contact.id);
  const context = { ...replyContext, attempt: decisionAttempt };
  chat.start(decisionAttempt);
  try {
    chat.markRead();
    const { decidedTransfer, comments } = await requestTransferDecision(context, action);
    const actions = addMessageIds([decidedTransfer, ...comments], message.id);
    const messages = chat.createMessages(contact, actions, recentMessages);

    chat.hideUntilDisplayed(decisionAttempt, messages);
    const updated = await decisionAttempt.rejectIfCancelled(
      storeTransferDecision(contact.id, message, decidedTransfer, messages),
    );
    updateRoleStatusAndSendAnalytics(actions, contact);
    chat.replaceMessage(updated);
    void input.syncMultipleMessages([updated, ...messages]);
    displayReplyMessages(context, messages);
    return [updated, ...messages];
  } finally {
    chat.finishUnlessDisplaying(decisionAttempt.id);
  }
}

/**
 * Asks the model for the role's decision on a transfer. Resolves to the updated transfer and the
 * role's comments.
 */
async function requestTransferDecision(context: ReplyContext, transfer: TransferAction) {
  const { attempt, contact, input, askModel, isImmersive } = context;
  const config = atomStore.get(configAtom);
  const history = formatMessagesAsLines(getMessagesKnownToRole(context));
  const { action, messages } = await attempt.rejectIfCancelled(
    getTransferDecision(contact, transfer, history, config, 'transfer', askModel),
  );
  input.callbacks.refetchAssets?.();
  const decidedTransfer: TransferAction = {
    ...transfer,
    status: action === 'accept' ? 'received' : 'rejected',
    responseTime: getServerTime(),
  };
  const texts = messages.map((content) => ({ type: 'text', content }));
  const usesVoice = !isImmersive && contact.voice?.frequency === 'always';
  return { decidedTransfer, comments: usesVoice ? convertTextToVoice(texts) : texts };
}

/**
 * Stores the updated transfer and the role's messages in one step, so that a crash cannot store
 * only the transfer or only the messages.
 */
async function storeTransferDecision(
  chatId: string,
  transfer: LocalMessage,
  decidedTransfer: TransferAction,
  messages: LocalMessage[],
): Promise<LocalMessage> {
  const change = { content: JSON.stringify(decidedTransfer) };
  const changed = [{ messageId: transfer.id, change }];
  const [updated] = await writeMessages(chatId, { added: messages, changed }).catch((error) => {
    // The offline queue keeps the changes and stores them later, so only log the error.
    logger.error('Failed to store the decision on a transfer:', error);
    return [];
  });
  return updated ?? applyMessageChange(transfer, change);
}
