import { isFinalReplyOutcome, type ReplyOutcome } from '@/ai';

/**
 * What happens to an owed reply after an attempt to get it:
 * - "settled": the reply is not requested again.
 * - "retryByApp": the app requests the reply again the next time that it checks for owed replies.
 * - "retryByUser": the app requests the reply again when the user presses "Try again" or reopens
 *   the chat.
 */
export type ReplyRetryDecision = 'settled' | 'retryByApp' | 'retryByUser';

interface RetryCircumstances {
  /**
   * Whether this tab must leave the reply to the next session or to another tab, because the
   * session has ended or the other tab has taken over the chats.
   */
  isHandedOver?: boolean;
  isOffline?: boolean;
  /** Whether an earlier attempt has ordered the reply, so that the user may have been charged. */
  wasOrdered?: boolean;
  /** Whether the user sees the failure and can press "Try again". */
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
  // Keep the record of a cancelled reply, even if the reply has arrived. Clearing a chat cancels
  // its replies, but if the clearing fails, the user must still get them.
  if (outcome.kind !== 'cancelled' && isFinalReplyOutcome(outcome)) return 'settled';

  switch (outcome.kind) {
    case 'postponed':
    case 'roleMissing':
    case 'offline':
      return 'retryByApp';
    case 'decided':
    case 'busy':
      // If the device is offline, the role's decision about a transfer may not have arrived, so try
      // again later.
      return isOffline ? 'retryByApp' : 'settled';
    case 'cancelled':
    case 'failed': {
      const mayBePaid = wasOrdered || outcome.jobState !== undefined;
      if (!mayBePaid) return isOffline ? 'retryByApp' : 'settled';
      // While the chat shows "Try again", do not order the reply automatically, because the button
      // would disappear just as the user presses it. If the server already has the job, the app can
      // fetch the reply without a new order.
      const isJobKnown = outcome.jobState === 'submitted';
      const canUserRetry = outcome.kind === 'failed' && isChatOpen && !isOffline;
      return canUserRetry && !isJobKnown ? 'retryByUser' : 'retryByApp';
    }
  }
}
