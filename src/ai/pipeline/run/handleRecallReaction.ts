import { BILL_TITLE_SOLO_RECALL } from '../../jobs/billTitles';
import { buildRecallReactionPrompt } from '../../recall/userRecall';
import type { MessageRecalledByUserEvent, ReplyGenerationInput, ReplyOutcome } from '../types';
import { getActiveChatReplies } from './ChatReplyManager';
import { generateReply } from './generateReply';
import { getAssistantMessageIdsToDiscardOnRecall } from './repliesToRecalledMessages';

/**
 * Requests the role's reaction to a message that the user has recalled. If the role had not read
 * the message, first deletes the replies to the message.
 */
export async function handleRecallReaction(
  input: ReplyGenerationInput,
  { allMsgs, recalledAction, recalledMessageId }: MessageRecalledByUserEvent,
): Promise<ReplyOutcome> {
  const { contact } = input;
  if (!contact) return { kind: 'roleMissing' };
  let remainingMessages = allMsgs;
  if (recalledAction.recallState === 'unseen') {
    // Delete the replies to the message. An "unseen" message can have replies, because the app
    // decides at random whether the role had read the message.
    const replyIds = getAssistantMessageIdsToDiscardOnRecall(allMsgs, recalledMessageId);
    const deletedIds = getActiveChatReplies(contact.id).deleteRepliesTo(
      recalledMessageId,
      allMsgs.filter(({ id }) => replyIds.includes(id)),
    );
    remainingMessages = allMsgs.filter(({ id }) => !deletedIds.includes(id));
  }
  return generateReply(input, {
    allMsgs: remainingMessages,
    extraSystemPrompt: buildRecallReactionPrompt(recalledAction),
    // Leave the decisions on transfers to the next ordinary reply.
    skipTransferDecision: true,
    // React immediately, even if the role is still replying to another message.
    bypassConcurrentGuard: true,
    billTitle: BILL_TITLE_SOLO_RECALL,
  });
}
