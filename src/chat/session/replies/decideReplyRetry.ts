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
   * Whether the session has ended, or another tab has taken over the chats. The reply is then
   * requested in the next session or by the other tab.
   */
  isHandedOver?: boolean;
  isOffline?: boolean;
  /** Whether an earlier attempt has ordered the reply, so that the user may have been charged. */
  wasOrdered?: boolean;
  /** Whether the user sees the failure and can press "Try again". */
  isChatOpen?: boolean;
}

/**
 * Decides whether an owed reply is requested again. All attempts use the same idempotency key, so
 * the user pays once.
 */
export function decideReplyRetry(
  outcome: ReplyOutcome,
  circumstances: RetryCircumstances,
): ReplyRetryDecision {
  const { isHandedOver, isOffline, wasOrdered, isChatOpen } = circumstances;
  if (isHandedOver) return 'retryByApp';
  // Keep a cancelled reply, even if it has arrived. If it is not wanted any more, its record is
  // removed separately. If the chat cannot be cleared, the user still gets the reply.
  if (outcome.kind !== 'cancelled' && isFinalReplyOutcome(outcome)) return 'settled';

  switch (outcome.kind) {
    case 'postponed':
    case 'roleMissing':
    case 'offline':
      return 'retryByApp';
    case 'decided':
    case 'busy':
      // The role decides on a transfer in a separate request, which may have failed if the device
      // is offline. In that case, repeat the attempt.
      return isOffline ? 'retryByApp' : 'settled';
    case 'cancelled':
    case 'failed': {
      const mayBePaid = wasOrdered || outcome.jobState !== undefined;
      if (!mayBePaid) return isOffline ? 'retryByApp' : 'settled';
      // While the chat shows "Try again", let the user order the reply again. An automatic order
      // would remove the button just as the user presses it. If the job is known to be running, the
      // app can wait for it without a new order.
      const isJobKnown = outcome.jobState === 'submitted';
      const canUserRetry = outcome.kind === 'failed' && isChatOpen && !isOffline;
      return canUserRetry && !isJobKnown ? 'retryByUser' : 'retryByApp';
    }
  }
}
