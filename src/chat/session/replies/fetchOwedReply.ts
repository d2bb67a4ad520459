import type { GenerateOptions, UseAIGenerationResult } from '@/ai';
import { getChatSignal } from '@/core/events';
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
 * What the caller of a reply request can choose. The other options follow from the record of the
 * owed reply.
 */
export type ReplyOptions = Omit<
  GenerateOptions,
  'idempotencyKey' | 'isRetriedWhenOnline' | 'jobId' | 'onJob' | 'onStored'
>;

/**
 * Makes one attempt to get an owed reply, and then records whether the reply is requested again. If
 * `generate` rejects, this function rejects, too, and the reply is requested again later.
 */
export async function fetchOwedReply(
  chat: OpenChat,
  generate: UseAIGenerationResult['handleGenerate'],
  owedReply: OwedReply,
  options?: ReplyOptions,
): Promise<void> {
  let decision: RetryDecision = 'retryByApp';
  try {
    decision = await attemptReply(chat, generate, owedReply, options);
  } finally {
    if (!chat.session.aborted) endReplyAttempt(chat.chatId, owedReply.id, decision);
  }
}

async function attemptReply(
  chat: OpenChat,
  generate: UseAIGenerationResult['handleGenerate'],
  owedReply: OwedReply,
  options?: ReplyOptions,
): Promise<RetryDecision> {
  const chatSignal = getChatSignal(chat.chatId);
  const isOnline = await isConnected();
  if (!isOnline || chatSignal.aborted || chat.session.aborted) return 'retryByApp';
  const allMsgs = getModeratedMessages(chat);
  const redPacketActivityId = chooseRedPacketActivityIdOnce(chat.chatId, owedReply, allMsgs);
  const outcome = await generate({
    // The caller can choose other values for these three options.
    allMsgs,
    questionId: owedReply.messageId,
    redPacketActivityId,
    ...options,
    ...buildOrderOptions(chat.chatId, owedReply, options?.bypassConcurrentGuard),
  });
  const isStillOnline = await isConnected();
  return decideRetry(outcome, {
    isHandedOver: chat.session.aborted || !ownsChats(),
    isOffline: !isStillOnline,
    wasOrdered: owedReply.isOrdered,
    isChatOpen: chat.isOnScreen(),
  });
}

/**
 * Returns the options with which the owed reply is ordered. The order and the id of its job are
 * recorded immediately, so that another attempt after a restart does not cost money again.
 */
function buildOrderOptions(
  chatId: string,
  { id, jobId, isOrdered }: OwedReply,
  bypassConcurrentGuard?: boolean,
): GenerateOptions {
  // If the reply may already be paid for, fetch it even while another reply is in progress.
  const mayBePaid = isOrdered || jobId !== undefined;
  return {
    bypassConcurrentGuard: mayBePaid || bypassConcurrentGuard,
    jobId,
    idempotencyKey: id,
    isRetriedWhenOnline: true,
    onJob(state, newJobId) {
      if (state !== 'ended') recordReplyJob(chatId, id, newJobId);
    },
    onStored: () => settleOwedReply(chatId, id),
  };
}

/**
 * Decides at random whether the reply includes a red packet, and stores the result for later
 * attempts. Returns the campaign's id, if any.
 */
function chooseRedPacketActivityIdOnce(
  chatId: string,
  owedReply: OwedReply,
  messages: LocalMessage[],
): string | undefined {
  if (owedReply.jobId || owedReply.redPacketActivityId) return owedReply.redPacketActivityId;
  const question = messages.find(({ id }) => id === owedReply.messageId);
  const chosen = chooseRedPacketActivityId(question);
  if (chosen) recordRedPacket(chatId, owedReply.id, chosen);
  return chosen;
}
