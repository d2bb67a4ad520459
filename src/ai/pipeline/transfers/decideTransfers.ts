import { getServerTime } from '@/core/api/serverTime';
import { logger } from '@/core/diagnostics';
import { configAtom, store } from '@/core/state';
import { readContent, type LocalMessage, type TransferAction } from '@/model';
import { applyChange } from '@/store';
import { writeMessages } from '@/store/sync';
import { convertTextToVoice } from '../../reply/replyBehaviours';
import { transformActionsForUiMessages } from '../../reply/uiMessages';
import { isPendingTransfer } from '../chatTurn';
import { withMessageIds } from '../delivery/answerIds';
import { createReplyEffects } from '../effects/replyEffects';
import { displayMessages } from '../run/deliverReply';
import { getKnownMessages, toLines, type ReplyContext } from '../run/replyContext';
import { ReplyRun } from '../run/ReplyRun';
import { getTransferDecision } from './transferDecision';

type TransfersOutcome =
  /** The question is a transfer, and the role has decided on it, or another reply does so now. */
  | { kind: 'decided' }
  /** The question is a transfer on which the role could not decide. Nothing is shown about that. */
  | { kind: 'postponed' }
  /** The question is something else, and still needs a reply. The window has all decisions. */
  | { kind: 'unanswered'; window: LocalMessage[] };

/**
 * Has the role decide on the user's pending transfers: the last message, and those whose decision
 * failed before.
 */
export async function decideTransfers(context: ReplyContext): Promise<TransfersOutcome> {
  const { run, options } = context;
  const { chat, questionId } = run;
  const pending = context.window.filter(isPendingTransfer);
  const undecided = pending.filter(({ id }) => !chat.decidedTransferIds.has(id));
  undecided.forEach(({ id }) => chat.decidedTransferIds.add(id));

  let { window } = context;
  let isQuestionPostponed = false;
  for (const transfer of undecided) {
    // Each decision has a run of its own, which would not notice that this run is handed over.
    if (run.isHandedOver) break;
    try {
      const answered = await answerTransfer({ ...context, window }, transfer);
      window = window.flatMap((message) => (message.id === transfer.id ? answered : [message]));
      if (transfer.id === questionId) options.onStored?.();
    } catch {
      // The role decides in its next reply.
      chat.decidedTransferIds.delete(transfer.id);
      if (transfer.id === questionId) isQuestionPostponed = true;
    }
  }
  if (isQuestionPostponed && !run.isHandedOver) return { kind: 'postponed' };
  run.throwIfOver();
  const isQuestionTransfer = pending.some(({ id }) => id === questionId);
  return isQuestionTransfer ? { kind: 'decided' } : { kind: 'unanswered', window };
}

/**
 * Has the role accept or reject a transfer, and say something about it. Resolves to the transfer in
 * its new state and the role's messages, which are stored by then.
 */
async function answerTransfer(
  asked: ReplyContext,
  transfer: LocalMessage,
): Promise<LocalMessage[]> {
  const { contact, input, window } = asked;
  const { chat } = asked.run;
  const run = new ReplyRun(chat, contact.id);
  const context = { ...asked, run };
  chat.start(run);
  try {
    const lastTime = chat.getLastTime(window);
    chat.markRead();
    const { outcome, said } = await chooseOutcome(
      context,
      readContent(transfer.content) as TransferAction,
    );
    const actions = withMessageIds([outcome, ...said], transfer.id);
    const blockedByUser = contact.blockedByUser ?? false;
    const messages = transformActionsForUiMessages(blockedByUser, actions, undefined, lastTime);
    chat.lastTime = messages.at(-1)?.createdAt ?? lastTime;

    chat.holdBack(run, messages);
    const answered = await run.rejectIfOver(storeOutcome(contact.id, transfer, outcome, messages));
    createReplyEffects(contact.id).handleMessageActions(actions, contact);
    chat.replace(answered);
    void input.syncMultipleMessages([answered, ...messages]);
    displayMessages(context, messages);
    return [answered, ...messages];
  } finally {
    chat.finishUnlessDisplaying(run.id);
  }
}

/** Asks the role what it does with the money, and what it says about it. */
async function chooseOutcome(context: ReplyContext, transfer: TransferAction) {
  const { run, contact, input, askModel, isImmersive } = context;
  const config = store.get(configAtom);
  const history = toLines(getKnownMessages(context));
  const { action, messages } = await run.rejectIfOver(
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

/** Stores the role's messages together with what became of the money. */
async function storeOutcome(
  chatId: string,
  transfer: LocalMessage,
  outcome: TransferAction,
  messages: LocalMessage[],
): Promise<LocalMessage> {
  const change = { content: JSON.stringify(outcome) };
  const changed = [{ messageId: transfer.id, change }];
  const [answered] = await writeMessages(chatId, { added: messages, changed }).catch((error) => {
    // The offline queue keeps them until the database accepts them.
    logger.error('Failed to store what became of a transfer:', error);
    return [];
  });
  return answered ?? applyChange(transfer, change);
}
