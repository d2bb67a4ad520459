import { BILL_TITLE_SOLO_RECALL } from '../../jobs/billTitles';
import { buildRecallReactionPrompt } from '../../recall/userRecall';
import { deleteMessagesFromAllSources } from '../delivery/deleteMessagesFromAllSources';
import { isRedPacket } from '../delivery/isRedPacket';
import { updateMoneyOfferedByRoleToUser } from '../delivery/updateMoneyOfferedByRoleToUser';
import type { MessageRecalledByUserEvent, ReplyGenerationInput, ReplyOutcome } from '../types';
import { getChatReplyManager } from './ChatReplyManager';
import { generateReply } from './generateReply';
import {
  getAssistantIdsToDiscardOnUserRecall,
  shouldClearPendingDisplayOnUserRecall,
} from './repliesToRecalledMessages';

/**
 * Requests the role's reaction to a message that the user has just recalled. If the role had not
 * read the message, first deletes the role's replies to it. Never rejects.
 */
export async function handleRecallReaction(
  input: ReplyGenerationInput,
  recall: MessageRecalledByUserEvent,
): Promise<ReplyOutcome> {
  const { contact } = input;
  if (!contact) return { kind: 'roleMissing' };
  const wasUnread = shouldClearPendingDisplayOnUserRecall(recall.recalledAction.recallState);
  const deletedIds = wasUnread ? deleteRepliesToMessage(contact.id, recall) : [];
  return generateReply(input, {
    allMsgs: recall.allMsgs.filter(({ id }) => !deletedIds.includes(id)),
    extraSystemPrompt: buildRecallReactionPrompt(recall.recalledAction),
    skipTransferDecision: true,
    bypassConcurrentGuard: true,
    billTitle: BILL_TITLE_SOLO_RECALL,
  });
}

/**
 * Stops and deletes the role's replies to a recalled message. Red packets (gifts of money) stay,
 * since they belong to the user. Returns the ids of the deleted messages.
 */
function deleteRepliesToMessage(
  contactId: string,
  { allMsgs, recalledAction, recalledMessageId }: MessageRecalledByUserEvent,
): string[] {
  const chat = getChatReplyManager(contactId);
  // Stop the replies to the recalled message before the code below deletes them. Otherwise,
  // messages that the chat has not shown yet would still appear.
  const stoppedMessages = chat.stopRepliesTo(recalledMessageId);
  const replyIds = getAssistantIdsToDiscardOnUserRecall({
    messages: allMsgs,
    userMessageId: recalledMessageId,
    recallState: recalledAction.recallState,
    pendingBatch: {
      triggerUserMessageId: recalledMessageId,
      messageIds: stoppedMessages.map(({ id }) => id),
    },
  });

  const messagesById = new Map([...stoppedMessages, ...allMsgs].map((one) => [one.id, one]));
  const replies = replyIds.flatMap((id) => messagesById.get(id) ?? []);
  const deleted = replies.filter((message) => !isRedPacket(message));
  const deletedIds = deleted.map(({ id }) => id);
  deleteMessagesFromAllSources(deletedIds, contactId, chat.setMessages, deleted);
  updateMoneyOfferedByRoleToUser(contactId, 'delete', deleted);
  return deletedIds;
}
