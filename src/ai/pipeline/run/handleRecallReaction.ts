import { BILL_TITLE_SOLO_RECALL } from '../../jobs/billTitles';
import type { LocalMessage } from '@/model';
import { buildRecallReactionPrompt } from '../../recall/userRecall';
import { removeDuplicateMessages } from '../messageUtils';
import type { MessageRecalledByUserEvent, ReplyGenerationInput, ReplyOutcome } from '../types';
import { getActiveChatReplies } from './ChatReplyManager';
import { deleteReplyExceptRedPackets } from './deleteReplyExceptRedPackets';
import { generateReply } from './generateReply';
import { getAssistantMessageIdsToDiscardOnRecall } from './repliesToRecalledMessages';

/**
 * Requests the role's reaction to a message that the user has recalled. The app decides at random
 * whether the role had read the message, so an "unseen" message may already have replies.
 */
export async function handleRecallReaction(
  input: ReplyGenerationInput,
  { allMsgs, recalledAction, recalledMessageId }: MessageRecalledByUserEvent,
): Promise<ReplyOutcome> {
  const { contact } = input;
  if (!contact) return { kind: 'roleMissing' };
  const isUnread = recalledAction.recallState === 'unseen';
  const deletedIds = isUnread ? deleteRepliesTo(recalledMessageId, contact.id, allMsgs) : [];
  return generateReply(input, {
    allMsgs: allMsgs.filter(({ id }) => !deletedIds.includes(id)),
    extraSystemPrompt: buildRecallReactionPrompt(recalledAction),
    skipTransferDecision: true,
    bypassConcurrentGuard: true,
    billTitle: BILL_TITLE_SOLO_RECALL,
  });
}

/**
 * Deletes the role's replies to a message, including unfinished replies. Keeps red packets (gifts
 * of money), and shows them if they have not appeared yet. Returns the ids of the deleted messages.
 */
function deleteRepliesTo(
  userMessageId: string,
  contactId: string,
  shownMessages: readonly LocalMessage[],
): string[] {
  const stoppedReplies = getActiveChatReplies(contactId).stopRepliesTo(userMessageId);
  const shownReplyIds = getAssistantMessageIdsToDiscardOnRecall(shownMessages, userMessageId);
  const shownReplies = shownMessages.filter(({ id }) => shownReplyIds.includes(id));
  return deleteReplyExceptRedPackets(
    contactId,
    removeDuplicateMessages([...stoppedReplies, ...shownReplies]),
  );
}
