import {
  getAssistantIdsToDiscardOnUserRecall,
  shouldClearPendingDisplayOnUserRecall,
} from './tiedReplies';
import { buildRecallReactionPrompt } from '../../recall/userRecall';
import { BILL_TITLE_SOLO_RECALL } from '../../jobs/billTitles';
import { deleteMessagesFromAllSources } from '../delivery/deleteMessagesFromAllSources';
import { isRedPacket } from '../delivery/isRedPacket';
import { updatePendingMessages } from '../delivery/updatePendingMessages';
import type { RecallReaction, ReplyInput } from '../types';
import { getChatReplies } from './ChatReplies';
import { generateReply } from './generateReply';

/** What the role said to a message that it had not read goes. Gives the ids of what went. */
function handleUserRecallDisplay(
  contactId: string,
  { allMsgs, recalledAction: { recallState }, recalledMessageId: userMessageId }: RecallReaction,
): string[] {
  if (!shouldClearPendingDisplayOnUserRecall(recallState)) return [];
  const chat = getChatReplies(contactId);
  const pending = chat.stopRepliesTo(userMessageId);
  const known = [...new Map([...pending, ...allMsgs].map((one) => [one.id, one])).values()];
  const keptIds = new Set(known.filter(isRedPacket).map(({ id }) => id));
  const ids = getAssistantIdsToDiscardOnUserRecall({
    messages: allMsgs,
    userMessageId,
    recallState,
    pendingBatch: {
      triggerUserMessageId: userMessageId,
      messageIds: pending.map(({ id }) => id),
    },
  }).filter((id) => !keptIds.has(id));
  const discarded = deleteMessagesFromAllSources(ids, contactId, chat.setMessages, known);
  updatePendingMessages(contactId, 'delete', discarded);
  return ids;
}

/** Has the role react to a message that the user has taken back. */
export async function handleRecallReaction(
  input: ReplyInput,
  recall: RecallReaction,
): Promise<string | undefined> {
  if (!input.contact) return undefined;
  const discardedIds = handleUserRecallDisplay(input.contact.id, recall);
  return generateReply(input, {
    allMsgs: recall.allMsgs.filter(({ id }) => !discardedIds.includes(id)),
    extraSystemPrompt: buildRecallReactionPrompt(recall.recalledAction),
    skipTransferDecision: true,
    bypassConcurrentGuard: true,
    billTitle: BILL_TITLE_SOLO_RECALL,
  });
}
