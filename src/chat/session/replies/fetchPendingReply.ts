import type { RoleReplyFunctions } from '@/ai';
import { getChatSignal } from '@/core/events';
import { isConnected } from '@/platform/network';
import { hasChatDatabaseLock } from '@/store';
import type { ChatController } from '../ChatController';
import { decideReplyRetry } from './decideReplyRetry';
import { getMessagesApprovedByModeration } from './getMessagesApprovedByModeration';
import { isPossiblyPaid, type PendingReply } from './pendingReplies';
import { chooseRandomRedPacketCampaignId } from './redPacketCampaigns';
import { attemptReply } from './replyAttempts';

/**
 * Makes one attempt to get a reply that the user is waiting for. `generate` requests, stores and
 * shows the reply.
 */
export async function fetchPendingReply(
  chat: ChatController,
  generate: RoleReplyFunctions['handleGenerate'],
  pendingReply: PendingReply,
): Promise<void> {
  const { chatId, session } = chat;
  const chatSignal = getChatSignal(chatId);
  const reply = isPossiblyPaid(pendingReply) ? pendingReply : drawRedPacket(chat, pendingReply);
  await attemptReply(chat, reply, async (order) => {
    const isOnline = await isConnected();
    const canRequest = isOnline && !session.aborted && !chatSignal.aborted;
    if (!canRequest) return { decision: 'retryByApp' };

    const outcome = await generate({
      ...order,
      allMsgs: getMessagesApprovedByModeration(chat),
      questionId: reply.messageId,
      redPacketActivityId: reply.redPacketActivityId,
      // If the user may already have paid for this reply, fetch it even while another reply is in
      // progress.
      bypassConcurrentGuard: isPossiblyPaid(reply),
      isRetriedWhenOnline: true,
    });
    const isStillOnline = await isConnected();
    const decision = decideReplyRetry(outcome, {
      isHandedOver: session.aborted || !hasChatDatabaseLock(),
      isOffline: !isStillOnline,
      wasOrdered: reply.isOrdered,
      isChatOpen: chat.isOnScreen(),
    });
    return { decision };
  });
}

/** Decides at random whether a red packet (a gift of money) comes with the reply. */
function drawRedPacket(chat: ChatController, reply: PendingReply): PendingReply {
  const question = chat.findShownMessage(reply.messageId);
  return { ...reply, redPacketActivityId: chooseRandomRedPacketCampaignId(question) };
}
