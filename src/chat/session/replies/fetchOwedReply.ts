import type { GenerateOptions, UseAIGenerationResult } from '@/ai';
import { getChatSignal } from '@/core/events';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { hasChatsLock } from '@/store';
import type { OpenChat } from '../OpenChat';
import { decideReplyRetry, type ReplyRetryDecision } from './decideReplyRetry';
import {
  endReplyAttempt,
  markReplyAsOrdered,
  recordRedPacket,
  removeOwedReply,
  type OwedReply,
} from './owedReplies';
import { getApprovedMessages } from './getApprovedMessages';
import { chooseRedPacketActivityId } from './redPacketActivities';

/** The options that callers can set. `fetchOwedReply` sets the omitted options itself. */
export type ReplyRequestOptions = Omit<
  GenerateOptions,
  'idempotencyKey' | 'isRetriedWhenOnline' | 'jobId' | 'onJob' | 'onStored'
>;

/**
 * Makes one attempt to get a reply that the user is waiting for, and records whether the app should
 * try again later. Rejects if `generate` rejects.
 */
export async function fetchOwedReply(
  chat: OpenChat,
  generate: UseAIGenerationResult['handleGenerate'],
  owedReply: OwedReply,
  options?: ReplyRequestOptions,
): Promise<void> {
  let decision: ReplyRetryDecision = 'retryByApp';
  try {
    decision = await fetchReplyAndDecideRetry(chat, generate, owedReply, options);
  } finally {
    if (!chat.session.aborted) endReplyAttempt(chat.chatId, owedReply.id, decision);
  }
}

async function fetchReplyAndDecideRetry(
  chat: OpenChat,
  generate: UseAIGenerationResult['handleGenerate'],
  owedReply: OwedReply,
  options?: ReplyRequestOptions,
): Promise<ReplyRetryDecision> {
  const chatSignal = getChatSignal(chat.chatId);
  const isOnline = await isConnected();
  if (!isOnline || chatSignal.aborted || chat.session.aborted) return 'retryByApp';
  const allMsgs = getApprovedMessages(chat);
  const redPacketActivityId = chooseAndRecordRedPacket(chat.chatId, owedReply, allMsgs);
  const outcome = await generate({
    // `options` can replace these three default values.
    allMsgs,
    questionId: owedReply.messageId,
    redPacketActivityId,
    ...options,
    ...buildOwedReplyOptions(chat.chatId, owedReply, options?.bypassConcurrentGuard),
  });
  const isStillOnline = await isConnected();
  return decideReplyRetry(outcome, {
    isHandedOver: chat.session.aborted || !hasChatsLock(),
    isOffline: !isStillOnline,
    wasOrdered: owedReply.isOrdered,
    isChatOpen: chat.isOnScreen(),
  });
}

/**
 * Returns the options for requesting an owed reply. The callback `onJob` stores the id of the paid
 * job immediately, so that the user does not pay again after a restart.
 */
function buildOwedReplyOptions(
  chatId: string,
  { id, jobId, isOrdered }: OwedReply,
  bypassConcurrentGuard?: boolean,
): GenerateOptions {
  // An ordered reply may already be paid for, so fetch it even while another reply is in progress.
  const mayBePaid = isOrdered || jobId !== undefined;
  return {
    bypassConcurrentGuard: mayBePaid || bypassConcurrentGuard,
    jobId,
    idempotencyKey: id,
    isRetriedWhenOnline: true,
    onJob(state, newJobId) {
      if (state !== 'ended') markReplyAsOrdered(chatId, id, newJobId);
    },
    onStored: () => removeOwedReply(chatId, id),
  };
}

/**
 * Decides at random whether the reply includes a red packet, and stores the result for later
 * attempts. Returns the campaign's id, if any.
 */
function chooseAndRecordRedPacket(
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
