import type { RoleReplyFunctions } from '@/ai';
import { getChatSignal } from '@/core/events';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { hasChatDatabaseLock } from '@/store';
import type { ChatController } from '../ChatController';
import { decideReplyRetry, type ReplyRetryDecision } from './decideReplyRetry';
import { getMessagesApprovedByModeration } from './getMessagesApprovedByModeration';
import {
  isPossiblyPaid,
  markReplyAsRequested,
  removePendingReply,
  type PendingReply,
} from './pendingReplies';
import { chooseRandomRedPacketCampaignId } from './redPacketCampaigns';
import { recordWhetherReplyNeedsRetry } from './replyAttempts';

/**
 * Makes one attempt to get a reply that the user is waiting for, and records whether the app should
 * try again later. `generate` requests, stores and shows the reply.
 */
export async function fetchPendingReply(
  chat: ChatController,
  generate: RoleReplyFunctions['handleGenerate'],
  pendingReply: PendingReply,
): Promise<void> {
  const { chatId, session } = chat;
  const chatSignal = getChatSignal(chatId);
  let decision: ReplyRetryDecision = 'retryByApp';
  try {
    const isOnline = await isConnected();
    const canRequest = isOnline && !session.aborted && !chatSignal.aborted;
    if (canRequest) decision = await requestReply(chat, generate, pendingReply);
  } finally {
    // Skip this after a sign-out. If the user has signed in again, the app may already be fetching
    // the same reply, and recording a retry would make the app request it twice.
    if (!session.aborted) recordWhetherReplyNeedsRetry(chatId, pendingReply.id, decision);
  }
}

/** Uses the same idempotency key for each attempt, so that the user pays only once. */
async function requestReply(
  chat: ChatController,
  generate: RoleReplyFunctions['handleGenerate'],
  pendingReply: PendingReply,
): Promise<ReplyRetryDecision> {
  const { chatId, session } = chat;
  const { id, messageId, jobId, isOrdered } = pendingReply;
  const allMsgs = getMessagesApprovedByModeration(chat);
  const redPacketActivityId = chooseRedPacketCampaignId(pendingReply, allMsgs);
  const outcome = await generate({
    allMsgs,
    questionId: messageId,
    redPacketActivityId,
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
