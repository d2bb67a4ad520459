import type { GenerateOptions, ReplyControls } from '@/ai';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { ownsChats } from '@/store';
import type { OpenChat } from '../OpenChat';
import { decideRetry, type RetryDecision } from './decideRetry';
import {
  endReplyAttempt,
  recordRedPacket,
  recordReplyJob,
  settleOwedReply,
  type OwedReply,
} from './owedReplies';
import { getModeratedMessages } from './getModeratedMessages';
import { chooseRedPacketActivityId } from './redPacketActivities';

/**
 * Makes one attempt to get an owed reply. Records the order and the id of its job immediately, so
 * that another attempt after a restart does not cost money again. If `generate` rejects, this
 * function rejects, too, and the reply is requested again later.
 */
export async function fetchOwedReply(
  chat: OpenChat,
  generate: ReplyControls['handleGenerate'],
  owedReply: OwedReply,
  options: GenerateOptions = {},
): Promise<void> {
  const { chatId } = chat;
  // The default decision, which is used if the attempt cannot start or throws an error.
  let decision: RetryDecision = 'retryByApp';
  try {
    const isOnline = await isConnected();
    if (!isOnline || chat.session.aborted) return;

    const allMsgs = getModeratedMessages(chat);
    const question = allMsgs.find(({ id }) => id === owedReply.messageId);
    const redPacketActivityId = chooseRedPacketActivityIdOnce(chatId, owedReply, question);
    // If the reply may already be paid for, fetch it even while another reply is in progress.
    const mayBePaid = owedReply.isOrdered || owedReply.jobId !== undefined;
    const outcome = await generate({
      // Defaults, which the caller's options can replace.
      allMsgs,
      questionId: owedReply.messageId,
      redPacketActivityId,
      ...options,
      // These fields stand last, so that the caller's options cannot replace them. They must match
      // the owed reply.
      bypassConcurrentGuard: mayBePaid || options.bypassConcurrentGuard,
      jobId: owedReply.jobId ?? options.jobId,
      idempotencyKey: owedReply.id,
      isRetriedWhenOnline: true,
      onJob(state, jobId) {
        if (state !== 'ended') recordReplyJob(chatId, owedReply.id, jobId);
      },
      onStored: () => settleOwedReply(chatId, owedReply.id),
    });

    const isStillOnline = await isConnected();
    decision = decideRetry(outcome, {
      isHandedOver: chat.session.aborted || !ownsChats(),
      isOffline: !isStillOnline,
      wasOrdered: owedReply.isOrdered,
      isChatOpen: chat.isOnScreen(),
    });
  } finally {
    endReplyAttempt(chatId, owedReply.id, decision);
  }
}

/**
 * Decides at random whether the reply includes a red packet, and stores the result for later
 * attempts. Returns the campaign's id, if any.
 */
function chooseRedPacketActivityIdOnce(
  chatId: string,
  owedReply: OwedReply,
  question?: LocalMessage,
): string | undefined {
  if (owedReply.jobId || owedReply.redPacketActivityId) return owedReply.redPacketActivityId;
  const chosen = chooseRedPacketActivityId(question);
  if (chosen) recordRedPacket(chatId, owedReply.id, chosen);
  return chosen;
}
