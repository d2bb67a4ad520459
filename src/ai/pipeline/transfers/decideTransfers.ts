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
import { displayReply } from '../run/deliverReply';
import { ReplyRun } from '../run/ReplyRun';
import { tellChat, toLines } from '../run/tellChat';
import { getTransferDecision } from './transferDecision';

/**
 * Has the role decide on the transfers of the user that it has not decided on: the last message,
 * or one whose decision failed before. Answers whether there is nothing else to answer.
 */
export async function decideTransfers(run: ReplyRun): Promise<boolean> {
  const { window, chat, questionId } = run;
  const pending = window.filter(isPendingTransfer);
  const undecided = pending.filter(({ id }) => !chat.decidedTransferIds.has(id));
  undecided.forEach(({ id }) => chat.decidedTransferIds.add(id));
  for (const transfer of undecided) {
    // Each decision begins a run of its own, which would not know that this one is outlived.
    if (run.isOutlived) break;
    await runTransferDecision(run, transfer);
  }
  return pending.some(({ id }) => id === questionId);
}

/** A failure is no news for the user: the transfer waits for the role's next turn. */
async function runTransferDecision(asking: ReplyRun, transfer: LocalMessage): Promise<void> {
  const { chat, contact, input, options } = asking;
  const isQuestion = transfer.id === asking.questionId;
  const run = new ReplyRun(chat, contact, input, {});
  run.window = asking.window;
  chat.start(run);
  try {
    const answered = await answerTransfer(run, transfer);
    asking.window = run.window.flatMap((message) =>
      message.id === transfer.id ? answered : [message],
    );
    if (isQuestion) options.onStored?.();
  } catch {
    run.finish();
    chat.decidedTransferIds.delete(transfer.id);
    if (isQuestion && !run.isOutlived) options.onPutOff?.();
  }
}

/** What the role does with the money, and what it says about it. */
async function chooseOutcome(run: ReplyRun, transfer: TransferAction) {
  const { contact, input, askModel, isImmersive } = run;
  const config = store.get(configAtom);
  const { action, messages } = await run.during(
    getTransferDecision(contact, transfer, toLines(tellChat(run)), config, 'transfer', askModel),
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

/** Gives the user's message with its outcome, and the role's messages about it. */
async function answerTransfer(run: ReplyRun, transfer: LocalMessage): Promise<LocalMessage[]> {
  const { chat, contact, input, lastTime } = run;
  chat.markRead();
  const { outcome, said } = await chooseOutcome(
    run,
    readContent(transfer.content) as TransferAction,
  );
  const actions = withMessageIds([outcome, ...said], transfer.id);
  const blockedByUser = contact.blockedByUser ?? false;
  const messages = transformActionsForUiMessages(blockedByUser, actions, undefined, lastTime);
  chat.lastTime = messages.at(-1)?.createdAt ?? lastTime;

  chat.holdBack(run, messages);
  const answered = await run.during(storeOutcome(contact.id, transfer, outcome, messages));
  createReplyEffects(contact.id).handleMessageActions(actions, contact);
  chat.replace(answered);
  void input.syncMultipleMessages([answered, ...messages]);
  displayReply(run, messages);
  return [answered, ...messages];
}

/** The money and what is said about it are stored together. */
async function storeOutcome(
  chatId: string,
  transfer: LocalMessage,
  outcome: TransferAction,
  messages: LocalMessage[],
): Promise<LocalMessage> {
  const change = { content: JSON.stringify(outcome) };
  const changed = [{ messageId: transfer.id, change }];
  const [answered] = await writeMessages(chatId, { added: messages, changed }).catch((error) => {
    // They wait for a database that takes them.
    logger.error('Failed to store what became of a transfer:', error);
    return [];
  });
  return answered ?? applyChange(transfer, change);
}
