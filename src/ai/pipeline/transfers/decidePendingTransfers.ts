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
import { updateStatusAndTrackMessages } from '../effects/replyEffects';
import type { ChatReplies } from '../run/ChatReplies';
import { displayReplyMessages } from '../run/deliverReply';
import {
  formatMessagesAsLines,
  getMessagesKnownToRole,
  type ReplyContext,
} from '../run/replyContext';
import { ReplyRun } from '../run/ReplyRun';
import { getTransferDecision } from './transferDecision';

type PendingTransfersOutcome =
  /**
   * The user's message is a transfer and needs no further request. The role has accepted or
   * rejected the transfer, or another run is already requesting the role's decision.
   */
  | { kind: 'decided' }
  /**
   * The user's message is a transfer, but the request for the role's decision has failed. The user
   * sees no error, since the caller repeats the request.
   */
  | { kind: 'postponed' }
  /**
   * The user's message is not a transfer, and still needs a reply. `recentMessages` includes the
   * decisions on earlier transfers.
   */
  | { kind: 'unanswered'; recentMessages: LocalMessage[] };

/**
 * Lets the role accept or reject the user's pending transfers, one after another: a transfer that
 * the user has just sent, and earlier transfers for which the decision has failed. Rejects only if
 * the reply was cancelled.
 */
export async function decidePendingTransfers(
  context: ReplyContext,
): Promise<PendingTransfersOutcome> {
  const { run, options } = context;
  const pending = context.recentMessages.filter(isPendingTransfer);
  const claimed = reserveTransfers(run.chat, pending);

  let { recentMessages } = context;
  let questionDecision: TransferDecisionOutcome | undefined;
  for (const transfer of claimed) {
    const decision = await tryDecideTransfer({ ...context, recentMessages }, transfer);
    if (transfer.id === run.questionId) questionDecision = decision;
    if (decision.kind !== 'decided') {
      // Release the pending transfer, so that the role decides on it before its next reply.
      run.chat.reservedTransferIds.delete(transfer.id);
      continue;
    }
    recentMessages = recentMessages.flatMap((message) =>
      message.id === transfer.id ? decision.messages : [message],
    );
    if (transfer.id === run.questionId) options.onStored?.();
  }

  if (questionDecision?.kind === 'failed' && !run.isHandedOver) return { kind: 'postponed' };
  run.throwIfCancelled();
  const isQuestionTransfer = pending.some(({ id }) => id === run.questionId);
  return isQuestionTransfer ? { kind: 'decided' } : { kind: 'unanswered', recentMessages };
}

/**
 * Reserves pending transfers for this reply, so that no other reply decides on the same transfers.
 * Returns the reserved transfers. They stay reserved after the decision, since other replies may
 * still use an older copy of the chat, in which the transfers are pending.
 */
function reserveTransfers(
  { reservedTransferIds }: ChatReplies,
  pending: readonly LocalMessage[],
): LocalMessage[] {
  const claimed = pending.filter(({ id }) => !reservedTransferIds.has(id));
  claimed.forEach(({ id }) => reservedTransferIds.add(id));
  return claimed;
}

type TransferDecisionOutcome =
  /** `messages` are the updated transfer and the role's comments. */
  | { kind: 'decided'; messages: LocalMessage[] }
  /** The model was not asked, because the reply was cancelled. */
  | { kind: 'skipped' }
  | { kind: 'failed' };

/** Lets the role decide on a transfer. Never rejects. */
async function tryDecideTransfer(
  context: ReplyContext,
  transfer: LocalMessage,
): Promise<TransferDecisionOutcome> {
  // `decideOneTransfer` uses a run of its own, which is not cancelled together with the reply. So
  // check here whether the reply was cancelled.
  if (context.run.isCancelled) return { kind: 'skipped' };
  try {
    return { kind: 'decided', messages: await decideOneTransfer(context, transfer) };
  } catch (error) {
    // Failures of the model are logged already, so only report bugs in the app.
    if (isProgrammingError(error)) {
      reportError(error, { module: 'ai', operation: 'decideTransfer' });
    }
    return { kind: 'failed' };
  }
}

/**
 * Lets the role accept or reject a transfer, and comment on it. Stores and shows the result.
 * Resolves to the updated transfer and the role's comments. Rejects if the model fails or the reply
 * was cancelled.
 */
async function decideOneTransfer(
  parentContext: ReplyContext,
  transfer: LocalMessage,
): Promise<LocalMessage[]> {
  const { contact, input, recentMessages } = parentContext;
  const { chat } = parentContext.run;
  // The decision needs its own run (attempt), because the chat may still be displaying its messages
  // while the model is already writing the reply.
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
    const updated = await run.rejectIfCancelled(
      storeTransferDecision(contact.id, transfer, decidedTransfer, messages),
    );
    updateStatusAndTrackMessages(actions, contact);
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
  const { action, messages } = await run.rejectIfCancelled(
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
