import { getServerTime } from '@/core/api/serverTime';
import { logger } from '@/core/diagnostics';
import type { LocalMessage, TransferMessageContent } from '@/model';
import { applyMessageChange } from '@/store';
import { writeMessagesToDatabase } from '@/store/sync';
import type { RoleAction } from '../../reply/replyAction';
import { convertTextToVoice } from '../../reply/replyBehaviours';
import { assignIdsToReplyMessages, type ActionWithMessageId } from '../delivery/replyMessageIds';
import { createReplyMessages } from '../run/createReplyMessages';
import type { ReplyContext } from '../run/replyContext';
import type { TransferDecision } from './transferDecision';

/** A transfer from the user that the role has not accepted or rejected yet. */
export interface PendingTransfer {
  message: LocalMessage;
  /** The content of the message. */
  transfer: TransferMessageContent;
}

interface StoredTransferDecision {
  /** The user's message, with the transfer's new status ("received" or "rejected"). */
  updatedTransfer: LocalMessage;
  /** The role's messages: a copy of the transfer with its new status, and then any comments. */
  replies: LocalMessage[];
  /** The actions from which `replies` were created. */
  replyActions: ActionWithMessageId[];
}

/**
 * Stores the role's decision on a transfer, without showing it in the chat. Never rejects: if the
 * database fails, the offline queue of `writeMessagesToDatabase` stores the decision later.
 */
export async function storeTransferDecision(
  context: ReplyContext,
  { message, transfer }: PendingTransfer,
  decision: TransferDecision,
): Promise<StoredTransferDecision> {
  const { attempt, chat, contact, recentMessages } = context;
  const decidedTransfer: TransferMessageContent = {
    ...transfer,
    status: decision.action === 'accept' ? 'received' : 'rejected',
    responseTime: getServerTime(),
  };
  const replyActions = assignIdsToReplyMessages(
    [decidedTransfer, ...createComments(context, decision)],
    message.id,
  );
  const replies = createReplyMessages(contact, replyActions, recentMessages);
  const change = { content: JSON.stringify(decidedTransfer) };
  let updatedTransfer = applyMessageChange(message, change);
  chat.hide(attempt, replies);
  try {
    // Store everything in one step, so that a crash cannot store only the transfer or only the
    // replies.
    const outcome = await writeMessagesToDatabase(contact.id, {
      added: replies,
      changed: [{ messageId: message.id, change }],
    });
    // Return the stored copy, because it may contain newer changes than `message`.
    if (outcome.kind === 'stored') updatedTransfer = outcome.changedMessages[0] ?? updatedTransfer;
  } catch (error) {
    logger.error('Failed to store the decision on a transfer:', error);
  }
  return { updatedTransfer, replies, replyActions };
}

/** Returns the role's comments on a transfer, as texts or as voice messages. */
function createComments(
  { contact, isStoryMode }: ReplyContext,
  { messages }: TransferDecision,
): RoleAction[] {
  const texts = messages.map((content) => ({ type: 'text', content }));
  const usesVoice = !isStoryMode && contact.voice?.frequency === 'always';
  return usesVoice ? convertTextToVoice(texts) : texts;
}
