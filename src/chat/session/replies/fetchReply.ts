import type { AIGeneration, GenerateOptions } from '@/ai';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { ownsChats } from '@/store';
import type { OpenChat } from '../OpenChat';
import { decideRetry, type RetryDecision } from './decideRetry';
import {
  recordRedPacket,
  recordReplyJob,
  releaseReply,
  settleReply,
  type DueReply,
} from './dueReplies';
import { getModeratedMessages } from './getModeratedMessages';
import { drawRedPacketActivityId } from './redPacketActivities';

/**
 * Makes one attempt to get an owed reply. Records the order and the id of its job immediately, so
 * that another attempt after a restart does not cost money again. If `generate` rejects, this
 * function rejects, too, and the reply is requested again later.
 */
export async function fetchReply(
  chat: OpenChat,
  generate: AIGeneration['handleGenerate'],
  due: DueReply,
  options: GenerateOptions = {},
): Promise<void> {
  const { chatId } = chat;
  // The default decision, which is used if the attempt cannot start or throws an error.
  let decision: RetryDecision = 'retryByApp';
  try {
    const isOnline = await isConnected();
    if (!isOnline || chat.session.aborted) return;

    const allMsgs = getModeratedMessages(chat);
    const question = allMsgs.find(({ id }) => id === due.messageId);
    const redPacketActivityId = drawRedPacketActivityIdOnce(chatId, due, question);
    // If the reply may already be paid for, fetch it even while another reply is in progress.
    const mayBePaid = due.isOrdered || due.jobId !== undefined;
    const outcome = await generate({
      // Defaults, which the caller's options can replace.
      allMsgs,
      questionId: due.messageId,
      redPacketActivityId,
      ...options,
      // Set these fields last, so that they always match the owed reply. The caller's options
      // cannot replace them.
      bypassConcurrentGuard: mayBePaid || options.bypassConcurrentGuard,
      jobId: due.jobId ?? options.jobId,
      idempotencyKey: due.id,
      isRetriedWhenOnline: true,
      onJob(state, jobId) {
        if (state !== 'ended') recordReplyJob(chatId, due.id, jobId);
      },
      onStored: () => settleReply(chatId, due.id),
    });

    const isStillOnline = await isConnected();
    decision = decideRetry(outcome, {
      isHandedOver: chat.session.aborted || !ownsChats(),
      isOffline: !isStillOnline,
      wasOrdered: due.isOrdered,
      isChatOpen: chat.isOnScreen(),
    });
  } finally {
    releaseReply(chatId, due.id, decision);
  }
}

/**
 * Decides at random whether the reply includes a red packet, and stores the result for later
 * attempts. Returns the campaign's id, if any.
 */
function drawRedPacketActivityIdOnce(
  chatId: string,
  due: DueReply,
  question?: LocalMessage,
): string | undefined {
  if (due.jobId || due.redPacketActivityId) return due.redPacketActivityId;
  const drawn = drawRedPacketActivityId(question);
  if (drawn) recordRedPacket(chatId, due.id, drawn);
  return drawn;
}
