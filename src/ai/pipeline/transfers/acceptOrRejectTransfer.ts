import { getServerTime } from '@/core/api/serverTime';
import { logger } from '@/core/diagnostics';
import { atomStore, configAtom } from '@/core/state';
import type { LocalMessage, TransferMessageContent } from '@/model';
import { applyMessageChange } from '@/store';
import { writeMessagesToDatabase } from '@/store/sync';
import { convertTextToVoice } from '../../reply/replyBehaviours';
import type { RoleAction } from '../../reply/replyAction';
import { assignIdsToReplyMessages } from '../delivery/replyMessageIds';
import { updateRoleStatusAndSendAnalytics } from '../effects/replyEffects';
import { showReply } from '../run/deliverReply';
import {
  formatMessagesAsLines,
  getMessagesKnownToRole,
  type ReplyContext,
} from '../run/replyContext';
import { ReplyAttempt } from '../run/ReplyAttempt';
import { getTransferDecision, type TransferDecision } from './transferDecision';

/** A transfer from the user that the role has not accepted or rejected yet. */
export interface PendingTransfer {
  message: LocalMessage;
  action: TransferMessageContent;
}

/**
 * Lets the role accept or reject a transfer, and comment on it. Stores and shows the result.
 * Resolves to the updated transfer and the role's comments. Rejects if the model fails, the chat is
 * cleared, the role is deleted or the session ends.
 */
export async function acceptOrRejectTransfer(
  replyContext: ReplyContext,
  { message, action }: PendingTransfer,
): Promise<LocalMessage[]> {
  const { contact, input, recentMessages } = replyContext;
  const { chat } = replyContext.attempt;
  // Use a separate `ReplyAttempt` for the decision. The role's comments on the transfer may still
  // be appearing while the model already writes the reply, and cancelling the reply must not cancel
  // the decision.
  const attempt = new ReplyAttempt(chat, contact.id);
  const context = { ...replyContext, attempt };
  chat.start(attempt);
  try {
    chat.markRead();
    const decision = await attempt.rejectIfCancelled(
      getTransferDecision(
        contact,
        action,
        formatMessagesAsLines(getMessagesKnownToRole(context)),
        atomStore.get(configAtom),
        'transfer',
        context.askModel,
      ),
    );
    input.callbacks.refetchAssets?.();
    const decidedTransfer: TransferMessageContent = {
      ...action,
      status: decision.action === 'accept' ? 'received' : 'rejected',
      responseTime: getServerTime(),
    };
    const comments = createTransferReplies(context, decision);
    const actions = assignIdsToReplyMessages([decidedTransfer, ...comments], message.id);
    const messages = chat.createMessages(contact, actions, recentMessages);

    const updatedTransfer = await chat.storeWithoutShowing(attempt, messages, () =>
      storeTransferDecision(contact.id, message, decidedTransfer, messages),
    );
    // If the attempt was cancelled in the meantime, stop here, but keep the stored decision. After
    // a sign-out, the next session shows and uploads the decision. If another browser tab has taken
    // over the chats, that tab shows and uploads it. If the chat was cleared, the decision was
    // deleted, too.
    attempt.throwIfCancelled();

    // Do not use `await` from here on. Otherwise, the decision could be cancelled after only a part
    // of it has taken effect.
    updateRoleStatusAndSendAnalytics(actions, contact);
    chat.replaceMessage(updatedTransfer);
    void input.syncMultipleMessages([updatedTransfer, ...messages]);
    showReply(context, messages);
    return [updatedTransfer, ...messages];
  } finally {
    // If the messages are being displayed, the attempt ends after the last message. In all other
    // cases, such as a failure, end it now, so that the role no longer seems to be typing.
    chat.finishUnlessDisplaying(attempt.id);
  }
}

/** Returns the role's comments on a transfer, as texts or as voice messages. */
function createTransferReplies(
  { contact, isStoryMode }: ReplyContext,
  { messages }: TransferDecision,
): RoleAction[] {
  const texts = messages.map((content) => ({ type: 'text', content }));
  const usesVoice = !isStoryMode && contact.voice?.frequency === 'always';
  return usesVoice ? convertTextToVoice(texts) : texts;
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
