import { getServerTime } from '@/core/api/serverTime';
import { logger } from '@/core/diagnostics';
import { configAtom, store } from '@/core/state';
import { parseMessageContent, type LocalMessage, type TransferAction } from '@/model';
import { applyMessageChange } from '@/store';
import { writeMessages } from '@/store/sync';
import { convertTextToVoice } from '../../reply/replyBehaviours';
import { transformActionsForUiMessages } from '../../reply/uiMessages';
import { isPendingTransfer } from '../chatTurn';
import { withMessageIds } from '../delivery/replyMessageIds';
import { createReplyEffects } from '../effects/replyEffects';
import { displayMessages } from '../run/deliverReply';
import { formatAsLines, getKnownMessages, type ReplyContext } from '../run/replyContext';
import { ReplyRun } from '../run/ReplyRun';
import { getTransferDecision } from './transferDecision';

type TransfersOutcome =
  /** The question is a transfer. The role has decided on it, or another reply is doing so now. */
  | { kind: 'decided' }
  /**
   * The question is a transfer on which the role could not decide. The user sees no failure, since
   * the caller asks again.
   */
  | { kind: 'postponed' }
  /**
   * The question is no transfer, and still needs a reply. `recentMessages` includes the role's
   * decisions on earlier transfers.
   */
  | { kind: 'unanswered'; recentMessages: LocalMessage[] };

/**
 * Has the role decide on the user's pending transfers: the last message, and those for which an
 * earlier decision has failed.
 */
export async function decideTransfers(context: ReplyContext): Promise<TransfersOutcome> {
  const { run, options } = context;
  const { chat, questionId } = run;
  const pending = context.recentMessages.filter(isPendingTransfer);
  const undecided = pending.filter(({ id }) => !chat.decidedTransferIds.has(id));
  undecided.forEach(({ id }) => chat.decidedTransferIds.add(id));

  let { recentMessages } = context;
  let isQuestionPostponed = false;
  for (const transfer of undecided) {
    // Each decision has a run of its own, which cannot know that this run became unwanted before.
    if (run.isUnwanted) {
      chat.decidedTransferIds.delete(transfer.id);
      continue;
    }
    try {
      const updated = await decideTransfer({ ...context, recentMessages }, transfer);
      recentMessages = recentMessages.flatMap((message) =>
        message.id === transfer.id ? updated : [message],
      );
      if (transfer.id === questionId) options.onStored?.();
    } catch {
      // The role decides in its next reply.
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
 * Has the role accept or reject a transfer, and comment on it. Resolves to the updated transfer and
 * the role's messages, all of them stored.
 */
async function decideTransfer(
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
    const { outcome, said } = await askForDecision(
      context,
      parseMessageContent(transfer.content) as TransferAction,
    );
    const actions = withMessageIds([outcome, ...said], transfer.id);
    const blockedByUser = contact.blockedByUser ?? false;
    const messages = transformActionsForUiMessages(blockedByUser, actions, undefined, lastTime);
    chat.lastMessageTime = messages.at(-1)?.createdAt ?? lastTime;

    chat.hideUntilDisplayed(run, messages);
    const updated = await run.rejectIfUnwanted(
      storeDecision(contact.id, transfer, outcome, messages),
    );
    createReplyEffects(contact.id).handleMessageActions(actions, contact);
    chat.replaceMessage(updated);
    void input.syncMultipleMessages([updated, ...messages]);
    displayMessages(context, messages);
    return [updated, ...messages];
  } finally {
    chat.finishUnlessDisplaying(run.id);
  }
}

/** Asks the model whether the role accepts the transfer, and what the role says about it. */
async function askForDecision(context: ReplyContext, transfer: TransferAction) {
  const { run, contact, input, askModel, isImmersive } = context;
  const config = store.get(configAtom);
  const history = formatAsLines(getKnownMessages(context));
  const { action, messages } = await run.rejectIfUnwanted(
    getTransferDecision(contact, transfer, history, config, 'transfer', askModel),
  );
  input.callbacks.refetchAssets?.();
  const outcome: TransferAction = {
    ...transfer,
    status: action === 'accept' ? 'received' : 'rejected',
    responseTime: getServerTime(),
  };
  const texts = messages.map((content) => ({ type: 'text', content }));
  const speaks = !isImmersive && contact.voice?.frequency === 'always';
  return { outcome, said: speaks ? convertTextToVoice(texts) : texts };
}

/**
 * Stores the updated transfer together with the role's messages, so that a crash cannot separate
 * them.
 */
async function storeDecision(
  chatId: string,
  transfer: LocalMessage,
  outcome: TransferAction,
  messages: LocalMessage[],
): Promise<LocalMessage> {
  const change = { content: JSON.stringify(outcome) };
  const changed = [{ messageId: transfer.id, change }];
  const [updated] = await writeMessages(chatId, { added: messages, changed }).catch((error) => {
    // The offline queue keeps the changes, and stores them later.
    logger.error('Failed to store what became of a transfer:', error);
    return [];
  });
  return updated ?? applyMessageChange(transfer, change);
}
