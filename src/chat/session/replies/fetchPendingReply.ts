import type { GenerateOptions, RoleReplyFunctions } from '@/ai';
import { getChatSignal } from '@/core/events';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { hasChatDatabaseLock } from '@/store';
import type { ChatController } from '../ChatController';
import { decideReplyRetry, type ReplyRetryDecision } from './decideReplyRetry';
import {
  addRedPacketToPendingReply,
  markReplyAsRequested,
  recordWhetherReplyNeedsRetry,
  removePendingReply,
  type PendingReply,
} from './pendingReplies';
import { getMessagesApprovedByModeration } from './getMessagesApprovedByModeration';
import { chooseRandomRedPacketCampaignId } from './redPacketCampaigns';

/**
 * The options that callers can pass to `fetchPendingReply`. That function sets the excluded options
 * itself.
 */
export type ReplyRequestOptions = Omit<
  GenerateOptions,
  'idempotencyKey' | 'isRetriedWhenOnline' | 'jobId' | 'onJob' | 'onStored'
>;

/**
 * Makes one attempt to get a reply that the user is waiting for, and records whether the app should
 * try again later. Rejects if `generate` rejects.
 */
export async function fetchPendingReply(
  chat: ChatController,
  generate: RoleReplyFunctions['handleGenerate'],
  pendingReply: PendingReply,
  options?: ReplyRequestOptions,
): Promise<void> {
  let decision: ReplyRetryDecision = 'retryByApp';
  try {
    decision = await tryToFetchReply(chat, generate, pendingReply, options);
  } finally {
    if (!chat.session.aborted) recordWhetherReplyNeedsRetry(chat.chatId, pendingReply.id, decision);
  }
}

async function tryToFetchReply(
  chat: ChatController,
  generate: RoleReplyFunctions['handleGenerate'],
  pendingReply: PendingReply,
  options?: ReplyRequestOptions,
): Promise<ReplyRetryDecision> {
  const chatSignal = getChatSignal(chat.chatId);
  const isOnline = await isConnected();
  if (!isOnline || chatSignal.aborted || chat.session.aborted) return 'retryByApp';
  const allMsgs = getMessagesApprovedByModeration(chat);
  const redPacketActivityId = chooseRedPacketForReply(chat.chatId, pendingReply, allMsgs);
  const outcome = await generate(
    buildReplyGenerationOptions(chat.chatId, pendingReply, {
      allMsgs,
      redPacketActivityId,
      ...options,
    }),
  );
  const isStillOnline = await isConnected();
  return decideReplyRetry(outcome, {
    isHandedOver: chat.session.aborted || !hasChatDatabaseLock(),
    isOffline: !isStillOnline,
    wasOrdered: pendingReply.isOrdered,
    isChatOpen: chat.isOnScreen(),
  });
}

/**
 * Returns the options for requesting a pending reply. They reuse the ids of earlier attempts, and a
 * callback stores the id of the server's job, so that the user does not pay again, even after a
 * restart.
 */
function buildReplyGenerationOptions(
  chatId: string,
  { id, messageId, jobId, isOrdered }: PendingReply,
  options: ReplyRequestOptions,
): GenerateOptions {
  // If the reply was already requested from the server (`isOrdered`), the user may have paid for
  // it. Such a reply is fetched even while another reply is in progress.
  const mayBePaid = isOrdered || jobId !== undefined;
  return {
    questionId: messageId,
    ...options,
    bypassConcurrentGuard: mayBePaid || options.bypassConcurrentGuard,
    jobId,
    idempotencyKey: id,
    isRetriedWhenOnline: true,
    onJob(state, newJobId) {
      if (state !== 'ended') markReplyAsRequested(chatId, id, newJobId);
    },
    onStored: () => removePendingReply(chatId, id),
  };
}

/**
 * Decides at random whether the reply includes a red packet, and stores the result for later
 * attempts. Returns the campaign's id, if any.
 */
function chooseRedPacketForReply(
  chatId: string,
  pendingReply: PendingReply,
  messages: LocalMessage[],
): string | undefined {
  if (pendingReply.jobId || pendingReply.redPacketActivityId)
    return pendingReply.redPacketActivityId;
  const question = messages.find(({ id }) => id === pendingReply.messageId);
  const chosen = chooseRandomRedPacketCampaignId(question);
  if (chosen) addRedPacketToPendingReply(chatId, pendingReply.id, chosen);
  return chosen;
}
