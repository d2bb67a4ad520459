import { BILL_TITLE_SOLO_RECALL } from '../../jobs/billTitles';
import type { LocalMessage } from '@/model';
import { buildRecallReactionPrompt } from '../../recall/userRecall';
import { deleteMessagesFromAllSources } from '../delivery/deleteMessagesFromAllSources';
import { isRedPacket } from '../delivery/isRedPacket';
import { updateMoneyOfferedByRoleToUser } from '../delivery/updateMoneyOfferedByRoleToUser';
import type { MessageRecalledByUserEvent, ReplyGenerationInput, ReplyOutcome } from '../types';
import { getActiveChatReplies } from './ChatReplyManager';
import { generateReply } from './generateReply';
import {
  mergeLinkedAssistantIdsForRecall,
  shouldClearPendingDisplayOnUserRecall,
} from './repliesToRecalledMessages';

/**
 * Requests the role's reaction to a message that the user has just recalled. Never rejects.
 *
 * Whether the role had read the message is decided at random when the user recalls it, so the role
 * may already have replied to an "unread" message. Such replies are deleted first.
 */
export async function handleRecallReaction(
  input: ReplyGenerationInput,
  recall: MessageRecalledByUserEvent,
): Promise<ReplyOutcome> {
  const { contact } = input;
  if (!contact) return { kind: 'roleMissing' };
  const { allMsgs, recalledAction, recalledMessageId } = recall;
  const mustDeleteReplies = shouldClearPendingDisplayOnUserRecall(recalledAction.recallState);
  const deletedIds = mustDeleteReplies
    ? deleteRepliesToMessage(contact.id, recalledMessageId, allMsgs)
    : [];
  return generateReply(input, {
    allMsgs: allMsgs.filter(({ id }) => !deletedIds.includes(id)),
    extraSystemPrompt: buildRecallReactionPrompt(recalledAction),
    skipTransferDecision: true,
    bypassConcurrentGuard: true,
    billTitle: BILL_TITLE_SOLO_RECALL,
  });
}

/**
 * Stops and deletes the role's replies to one of the user's messages. Red packets (gifts of money)
 * stay, since they belong to the user. Returns the ids of the deleted messages.
 */
function deleteRepliesToMessage(
  contactId: string,
  userMessageId: string,
  shownMessages: LocalMessage[],
): string[] {
  const replyManager = getActiveChatReplies(contactId);
  // Stop the replies before the code below deletes them. Otherwise, messages that the chat has not
  // shown yet would still appear.
  const stoppedMessages = replyManager.stopRepliesTo(userMessageId);
  const replyIds = mergeLinkedAssistantIdsForRecall(shownMessages, userMessageId, {
    triggerUserMessageId: userMessageId,
    messageIds: stoppedMessages.map(({ id }) => id),
  });

  const messagesById = new Map([...stoppedMessages, ...shownMessages].map((one) => [one.id, one]));
  const replies = replyIds.flatMap((id) => messagesById.get(id) ?? []);
  const deleted = replies.filter((message) => !isRedPacket(message));
  const deletedIds = deleted.map(({ id }) => id);
  deleteMessagesFromAllSources(deletedIds, contactId, replyManager.setMessages, deleted);
  // If a deleted message is a transfer from the role, the user can no longer accept the money.
  updateMoneyOfferedByRoleToUser(contactId, 'delete', deleted);
  return deletedIds;
}
