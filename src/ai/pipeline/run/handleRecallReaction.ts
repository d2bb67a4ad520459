import type { Contact } from '@/model';
import { BILL_TITLE_SOLO_RECALL } from '../../jobs/billTitles';
import { buildRecallReactionPrompt } from '../../recall/userRecall';
import { deleteMessagesFromAllSources } from '../delivery/deleteMessagesFromAllSources';
import { isRedPacket } from '../delivery/isRedPacket';
import { updatePendingMessages } from '../delivery/updatePendingMessages';
import type { RecallReaction, ReplyInput, ReplyOutcome } from '../types';
import { getChatReplies } from './ChatReplies';
import { generateReply } from './generateReply';
import {
  getAssistantIdsToDiscardOnUserRecall,
  shouldClearPendingDisplayOnUserRecall,
} from './repliesToRecalled';

/** Has the role react to a message that the user has just recalled. */
export async function handleRecallReaction(
  input: ReplyInput,
  recall: RecallReaction,
): Promise<ReplyOutcome> {
  const { contact } = input;
  if (!contact) return { kind: 'roleMissing' };
  const isUnread = shouldClearPendingDisplayOnUserRecall(recall.recalledAction.recallState);
  const deletedIds = isUnread ? deleteReplies(contact, recall) : [];
  return generateReply(input, {
    allMsgs: recall.allMsgs.filter(({ id }) => !deletedIds.includes(id)),
    extraSystemPrompt: buildRecallReactionPrompt(recall.recalledAction),
    skipTransferDecision: true,
    bypassConcurrentGuard: true,
    billTitle: BILL_TITLE_SOLO_RECALL,
  });
}

/**
 * Stops and deletes what the role has replied to a message that was recalled before the role read
 * it, except for red packets, which stay the user's. Returns the ids of the deleted messages.
 */
function deleteReplies(contact: Contact, recall: RecallReaction): string[] {
  const { allMsgs, recalledAction, recalledMessageId } = recall;
  const chat = getChatReplies(contact.id);
  const pending = chat.stopRepliesTo(recalledMessageId);
  const known = [...new Map([...pending, ...allMsgs].map((one) => [one.id, one])).values()];
  const keptIds = new Set(known.filter(isRedPacket).map(({ id }) => id));
  const ids = getAssistantIdsToDiscardOnUserRecall({
    messages: allMsgs,
    userMessageId: recalledMessageId,
    recallState: recalledAction.recallState,
    pendingBatch: {
      triggerUserMessageId: recalledMessageId,
      messageIds: pending.map(({ id }) => id),
    },
  }).filter((id) => !keptIds.has(id));
  const deleted = deleteMessagesFromAllSources(ids, contact.id, chat.setMessages, known);
  updatePendingMessages(contact.id, 'delete', deleted);
  return ids;
}
