import type { RoleReplyFunctions } from '@/ai';
import { getChatSignal } from '@/core/events';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { hasChatDatabaseLock } from '@/store';
import type { ChatController } from '../ChatController';
import { decideReplyRetry, type ReplyRetryDecision } from './decideReplyRetry';
import {
  isPossiblyPaid,
  markReplyAsRequested,
  recordWhetherReplyNeedsRetry,
  removePendingReply,
  type PendingReply,
} from './pendingReplies';
import { getMessagesApprovedByModeration } from './getMessagesApprovedByModeration';
import { chooseRandomRedPacketCampaignId } from './redPacketCampaigns';

/**
 * Makes one attempt to get a reply that the user is waiting for, and records whether the app should
 * try again later. Rejects if `generate` rejects.
 */
export async function fetchPendingReply(
  chat: ChatController,
  generate: RoleReplyFunctions['handleGenerate'],
  pendingReply: PendingReply,
): Promise<void> {
  let decision: ReplyRetryDecision = 'retryByApp';
  try {
    decision = await tryToFetchReply(chat, generate, pendingReply);
  } finally {
    if (!chat.session.aborted) recordWhetherReplyNeedsRetry(chat.chatId, pendingReply.id, decision);
  }
}

async function tryToFetchReply(
  chat: ChatController,
  generate: RoleReplyFunctions['handleGenerate'],
  pendingReply: PendingReply,
): Promise<ReplyRetryDecision> {
  const { chatId, session } = chat;
  const { id, messageId, jobId, isOrdered } = pendingReply;
  const chatSignal = getChatSignal(chatId);
  const isOnline = await isConnected();
  if (!isOnline || chatSignal.aborted || session.aborted) return 'retryByApp';

  const allMsgs = getMessagesApprovedByModeration(chat);
  const redPacketActivityId = chooseRedPacketCampaignId(pendingReply, allMsgs);
  const outcome = await generate({
    allMsgs,
    questionId: messageId,
    redPacketActivityId,
    // All attempts use the same key and the same job, so that the user pays only once.
    idempotencyKey: id,
    jobId,
    // If the user may already have paid for this reply, fetch it even while another reply is in
    // progress.
    bypassConcurrentGuard: isPossiblyPaid(pendingReply),
    isRetriedWhenOnline: true,
    onJob(state, newJobId) {
      if (state !== 'ended') markReplyAsRequested(chatId, id, newJobId, redPacketActivityId);
    },
    onStored: () => removePendingReply(chatId, id),
  });
  const isStillOnline = await isConnected();
  return decideReplyRetry(outcome, {
    isHandedOver: session.aborted || !hasChatDatabaseLock(),
    isOffline: !isStillOnline,
    wasOrdered: isOrdered,
    isChatOpen: chat.isOnScreen(),
  });
}

/**
 * Chooses at random whether a red packet (a gift of money) comes with the reply, and returns the id
 * of its campaign. If the reply was already requested, returns the earlier choice.
 */
function chooseRedPacketCampaignId(
  pendingReply: PendingReply,
  messages: LocalMessage[],
): string | undefined {
  if (isPossiblyPaid(pendingReply)) return pendingReply.redPacketActivityId;
  const question = messages.find(({ id }) => id === pendingReply.messageId);
  return chooseRandomRedPacketCampaignId(question);
}
