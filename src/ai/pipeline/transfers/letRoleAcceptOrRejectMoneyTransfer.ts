import { getServerTime } from '@/core/api/serverTime';
import { logger } from '@/core/diagnostics';
import { atomStore, configAtom } from '@/core/state';
import type { LocalMessage, TransferMessageContent } from '@/model';
import { applyMessageChange } from '@/store';
import { writeMessagesToDatabase } from '@/store/sync';
import { convertTextToVoice } from '../../reply/replyBehaviours';
import { assignIdsToReplyMessages } from '../delivery/replyMessageIds';
import { updateRoleStatusAndSendAnalytics } from '../effects/replyEffects';
import { showMessagesOneByOne } from '../run/deliverReply';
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
  action: TransferMessageContent;
}

/**
 * Lets the role accept or reject a transfer, and comment on it. Stores and shows the result.
 * Resolves to the updated transfer and the role's comments. Rejects if the model fails or the reply
 * was cancelled.
 */
export async function letRoleAcceptOrRejectMoneyTransfer(
  replyContext: ReplyContext,
  { message, action }: PendingTransfer,
): Promise<LocalMessage[]> {
  const { contact, input, recentMessages } = replyContext;
  const { chat } = replyContext.attempt;
  // Use a separate `ReplyAttempt` for the decision, because its messages may still be appearing
  // while the model already writes the reply. Cancelling the reply does not cancel the decision.
  const decisionAttempt = new ReplyAttempt(chat, contact.id);
  const decisionContext = { ...replyContext, attempt: decisionAttempt };
  chat.start(decisionAttempt);
  try {
    chat.markRead();
    const { decidedTransfer, comments } = await askModelAboutTransfer(decisionContext, action);
    const actions = assignIdsToReplyMessages([decidedTransfer, ...comments], message.id);
    const messages = chat.createMessages(contact, actions, recentMessages);

    // Hide the messages before they are stored. Otherwise, they would all appear at once, instead
    // of one after another with typing delays.
    chat.hideUntilDisplayed(decisionAttempt, messages);
    const updatedTransfer = await decisionAttempt.rejectIfCancelled(
      storeTransferDecision(contact.id, message, decidedTransfer, messages),
    );

    // Do not use `await` from here on. The decision could be cancelled after only a part of it has
    // taken effect.
    updateRoleStatusAndSendAnalytics(actions, contact);
    chat.replaceMessage(updatedTransfer);
    void input.syncMultipleMessages([updatedTransfer, ...messages]);
    showMessagesOneByOne(decisionContext, messages);
    return [updatedTransfer, ...messages];
  } finally {
    // If the messages are being displayed, the attempt ends after the last message. In all other
    // cases, such as a failure, end it now, so that the role no longer seems to be typing.
    chat.finishUnlessDisplaying(decisionAttempt.id);
  }
}

/**
 * Asks the model for the role's decision on a transfer. Resolves to the updated transfer and the
 * role's comments.
 */
async function askModelAboutTransfer(context: ReplyContext, transfer: TransferMessageContent) {
  const { attempt, contact, input, askModel, isImmersive } = context;
  const config = atomStore.get(configAtom);
  const history = formatMessagesAsLines(getMessagesKnownToRole(context));
  const { action, messages } = await attempt.rejectIfCancelled(
    getTransferDecision(contact, transfer, history, config, 'transfer', askModel),
  );
  input.callbacks.refetchAssets?.();
  const decidedTransfer: TransferMessageContent = {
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
  decidedTransfer: TransferMessageContent,
  messages: LocalMessage[],
): Promise<LocalMessage> {
  const change = { content: JSON.stringify(decidedTransfer) };
  const changed = [{ messageId: transfer.id, change }];
  const [updated] = await writeMessagesToDatabase(chatId, { added: messages, changed }).catch(
    (error) => {
      // The offline queue keeps the changes and stores them later, so only log the error.
      logger.error('Failed to store the decision on a transfer:', error);
      return [];
    },
  );
  return updated ?? applyMessageChange(transfer, change);
}
