import { isFinalReplyOutcome, type ReplyOutcome } from '@/ai';

/**
 * When a pending reply is requested again after an attempt to get it:
 * - "settled": never.
 * - "retryByApp": the next time that the app checks for pending replies.
 * - "retryByUser": when the user presses "Try again" or reopens the chat.
 */
export type ReplyRetryDecision = 'settled' | 'retryByApp' | 'retryByUser';

interface RetryCircumstances {
  /**
   * Whether this tab may no longer request the reply, because the user has signed out or uses the
   * chats in another tab. The reply is then requested there, or after the next sign-in.
   */
  isHandedOver?: boolean;
  isOffline?: boolean;
  /**
   * Whether an earlier attempt has already requested the reply from the server. If so, the user may
   * already have paid for the reply.
   */
  wasOrdered?: boolean;
  /** Whether the chat is open, so that the user can press "Try again" after a failure. */
  isChatOpen?: boolean;
}

/**
 * Decides what happens after an attempt to get a reply: the app requests the reply again, the user
 * can request it again, or neither. The user pays only once, because all attempts use the same
 * idempotency key.
 */
export function decideReplyRetry(
  outcome: ReplyOutcome,
  circumstances: RetryCircumstances,
): ReplyRetryDecision {
  const { isHandedOver, isOffline, wasOrdered, isChatOpen } = circumstances;
  if (isHandedOver) return 'retryByApp';
  // Do not settle a cancelled reply here, even if its job has ended. Clearing a chat cancels its
  // replies, but if the clearing fails, the user must still get them.
  if (outcome.kind !== 'cancelled' && isFinalReplyOutcome(outcome)) return 'settled';

  switch (outcome.kind) {
    case 'postponed':
    case 'roleMissing':
    case 'offline':
      return 'retryByApp';
    case 'decided':
    case 'busy':
      // Offline, the role's decision (for example, to accept a transfer) or the other reply in
      // progress may still fail, so request this reply again later.
      return isOffline ? 'retryByApp' : 'settled';
    case 'cancelled':
    case 'failed': {
      const isPossiblyPaid = wasOrdered || outcome.jobState !== undefined;
      if (!isPossiblyPaid) return isOffline ? 'retryByApp' : 'settled';
      // If the server has the job, the app only has to fetch the reply. Otherwise, an automatic
      // retry could remove the "Try again" button just as the user presses it.
      const isJobKnown = outcome.jobState === 'submitted';
      const canUserRetry = outcome.kind === 'failed' && isChatOpen && !isOffline;
      return canUserRetry && !isJobKnown ? 'retryByUser' : 'retryByApp';
    }
  }
}
