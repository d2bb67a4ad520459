import { isConnected } from '@/platform/network';
import { decideReplyRetry, type ReplyRetryDecision } from '../../session/replies/decideReplyRetry';
import type { PendingReply } from '../../session/replies/pendingReplies';
import { attemptReply } from '../../session/replies/replyAttempts';
import { GREETING_TRIGGER_MESSAGE } from './greetingPrompt';
import { GroupReplyAttempt, type GroupReplyOutcome } from './GroupReplyAttempt';
import { handleGroupReplyFailure } from './handleGroupReplyFailure';
import { findPossiblyRefusedMessageIds } from './refusedMessages';
import { requestAndShowGroupReply } from './requestAndShowGroupReply';
import type { GroupReplyContext } from './types';

/**
 * Makes one attempt to get a reply that the user is waiting for, and shows an error if the attempt
 * fails. Never rejects.
 */
export async function fetchGroupReply(
  context: GroupReplyContext,
  pendingReply: PendingReply,
): Promise<void> {
  const { groupId, chat, runRound, refetchBalance } = context;
  const { messageId, isOrdered } = pendingReply;
  const isGreeting = messageId === GREETING_TRIGGER_MESSAGE.id;
  const attempt = new GroupReplyAttempt(groupId, chat);

  const { outcome } = await attemptReply(chat, pendingReply, async (order) => {
    const result = await requestAndShowGroupReply({ attempt, isGreeting, runRound, order });
    return { outcome: result, decision: await decideGroupReplyRetry(result, isOrdered) };
  });
  if (outcome.kind === 'failed' && !attempt.getStopReason()) {
    const possiblyRefusedIds = findPossiblyRefusedMessageIds(outcome.userMessages, messageId);
    await handleGroupReplyFailure(context, outcome.error, possiblyRefusedIds);
  }
  if (!isGreeting && !chat.session.aborted) refetchBalance();
}

/**
 * Decides whether a reply is requested again. `wasOrdered` is true if an earlier attempt has already
 * requested the reply.
 */
async function decideGroupReplyRetry(
  outcome: GroupReplyOutcome,
  wasOrdered: boolean | undefined,
): Promise<ReplyRetryDecision> {
  switch (outcome.kind) {
    case 'completed':
    case 'cancelled':
    case 'superseded':
      return 'settled';
    case 'handedOver':
      return 'retryByApp';
    case 'failed': {
      const isOnline = await isConnected();
      // Do not pass `isChatOpen`, which only matters for 1:1 chats. Groups request a failed reply
      // again when the chat opens, the network returns, or the user acts.
      return decideReplyRetry(
        { kind: 'failed', jobState: outcome.jobState },
        { isOffline: !isOnline, wasOrdered },
      );
    }
  }
}
