import { getServerTime } from '@/core/api/serverTime';
import { logger, reportError } from '@/core/diagnostics';
import { configAtom, store } from '@/core/state';
import { parseMessageContent, type LocalMessage, type TransferAction } from '@/model';
import { applyMessageChange } from '@/store';
import { writeMessages } from '@/store/sync';
import { isProgrammingError } from '../../jobs/getFailureMessage';
import { convertTextToVoice } from '../../reply/replyBehaviours';
import { transformActionsForUiMessages } from '../../reply/uiMessages';
import { isPendingTransfer } from '../messageUtils';
import { addMessageIds } from '../delivery/replyMessageIds';
import { createReplyEffects } from '../effects/replyEffects';
import { displayReplyMessages } from '../run/deliverReply';
import {
  formatMessagesAsLines,
  getMessagesKnownToRole,
  type ReplyContext,
} from '../run/replyContext';
import { ReplyRun } from '../run/ReplyRun';
import { getTransferDecision } from './transferDecision';

type TransferDecisionsOutcome =
  /**
   * The question is a transfer that the role has accepted or rejected, or on which it is already
   * deciding for another reply.
   */
  | { kind: 'decided' }
  /**
   * The question is a transfer, but the role's decision has failed. The user sees no error, since
   * the caller repeats the request.
   */
  | { kind: 'postponed' }
  /**
   * The question is not a transfer, and still needs a reply. `recentMessages` includes the
   * decisions on earlier transfers.
   */
  | { kind: 'unanswered'; recentMessages: LocalMessage[] };

/**
 * Lets the role accept or reject the user's pending transfers, one after another: a transfer in the
 * question, and earlier transfers for which the decision has failed. Rejects only if the reply has
 * become unwanted.
 */
export async function decidePendingTransfers(
  context: ReplyContext,
): Promise<TransferDecisionsOutcome> {
  const { run, options } = context;
  const { chat, questionId } = run;
  const pending = context.recentMessages.filter(isPendingTransfer);
  // Skip transfers on which the role is already deciding for another reply.
  const undecided = pending.filter(({ id }) => !chat.decidedTransferIds.has(id));
  undecided.forEach(({ id }) => chat.decidedTransferIds.add(id));

  let { recentMessages } = context;
  let isQuestionPostponed = false;
  for (const transfer of undecided) {
    // Do not begin another decision if this run has been stopped. The decision would not notice
    // this, because it checks only its own run.
    if (run.isUnwanted) {
      chat.decidedTransferIds.delete(transfer.id);
      continue;
    }
    try {
      const updated = await decideOneTransfer({ ...context, recentMessages }, transfer);
      recentMessages = recentMessages.flatMap((message) =>
        message.id === transfer.id ? updated : [message],
      );
      if (transfer.id === questionId) options.onStored?.();
    } catch (error) {
      // The transfer stays pending, so the role decides on it before its next reply. Failures of the
      // model are logged already.
      if (isProgrammingError(error)) {
        reportError(error, { module: 'ai', operation: 'decideTransfer' });
      }
      chat.decidedTransferIds.delete(transfer.id);
      if (transfer.id === questionId) isQuestionPostponed = true;
    }
  }
  if (isQuestionPostponed && !run.isHandedOver) return { kind: 'postponed' };
  run.throwIfUnwanted();
  const isQuestionTransfer = pending.some(({ id }) => id === questionId);
  return isQuestionTransfer ? { kind: 'decided' } : { kind: 'unanswered', recentMessages };
}

/**
 * Lets the role accept or reject a transfer, and comment on it. Stores and shows the result.
 * Resolves to the updated transfer and the role's comments. Rejects if the model fails or the reply
 * is unwanted.
 */
async function decideOneTransfer(
  parentContext: ReplyContext,
  transfer: LocalMessage,
): Promise<LocalMessage[]> {
  const { contact, input, recentMessages } = parentContext;
  const { chat } = parentContext.run;
  const run = new ReplyRun(chat, contact.id);
  const context = { ...parentContext, run };
  chat.start(run);
  try {
    const lastTime = chat.getLastMessageTime(recentMessages);
    chat.markRead();
    // The cast is safe, because `isPendingTransfer` has checked the type of the message.
    const pendingTransfer = parseMessageContent(transfer.content) as TransferAction;
    const { decidedTransfer, comments } = await requestTransferDecision(context, pendingTransfer);
    const actions = addMessageIds([decidedTransfer, ...comments], transfer.id);
    const blockedByUser = contact.blockedByUser ?? false;
    const messages = transformActionsForUiMessages(blockedByUser, actions, undefined, lastTime);
    chat.lastMessageTime = messages.at(-1)?.createdAt ?? lastTime;

    chat.hideUntilDisplayed(run, messages);
    const updated = await run.rejectIfUnwanted(
      storeTransferDecision(contact.id, transfer, decidedTransfer, messages),
    );
    createReplyEffects(contact.id).handleMessageActions(actions, contact);
    chat.replaceMessage(updated);
    void input.syncMultipleMessages([updated, ...messages]);
    displayReplyMessages(context, messages);
    return [updated, ...messages];
  } finally {
    chat.finishUnlessDisplaying(run.id);
  }
}

/**
 * Asks the model for the role's decision on a transfer. Resolves to the updated transfer and the
 * role's comments.
 */
async function requestTransferDecision(context: ReplyContext, transfer: TransferAction) {
  const { run, contact, input, askModel, isImmersive } = context;
  const config = store.get(configAtom);
  const history = formatMessagesAsLines(getMessagesKnownToRole(context));
  const { action, messages } = await run.rejectIfUnwanted(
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
 * Stores the updated transfer and the role's messages in one step, so that a crash cannot cause a
 * state with only one of the two.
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
