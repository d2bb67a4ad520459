import { isOrderOver, type ReplyOutcome } from '@/ai';

/**
 * What happens to an owed reply after an attempt to get it:
 * - "settled": nobody asks for it again.
 * - "retryByApp": the app asks again as soon as it looks for owed replies.
 * - "retryByUser": the app asks again when the user presses "Try again" or reopens the chat.
 */
export type RetryDecision = 'settled' | 'retryByApp' | 'retryByUser';

interface Circumstances {
  /**
   * The session has ended, or another tab has the chats. The next owner of the chats asks for the
   * reply.
   */
  isHandedOver?: boolean;
  isOffline?: boolean;
  /** An earlier attempt has sent an order, which may be paid for. */
  wasOrdered?: boolean;
  /** The user sees the failure, and can try again. */
  isChatOpen?: boolean;
}

/** Decides whether an owed reply is asked for again, always with the same idempotency key. */
export function decideRetry(outcome: ReplyOutcome, circumstances: Circumstances): RetryDecision {
  const { isHandedOver, isOffline, wasOrdered, isChatOpen } = circumstances;
  if (isHandedOver) return 'retryByApp';
  if (isOrderOver(outcome)) return 'settled';

  switch (outcome.kind) {
    case 'postponed':
    case 'roleMissing':
    case 'offline':
      return 'retryByApp';
    case 'decided':
    case 'busy':
      // The decision may have failed because there was no network.
      return isOffline ? 'retryByApp' : 'settled';
    case 'cancelled':
    case 'failed': {
      const mayBePaid = wasOrdered || outcome.jobState !== undefined;
      if (!mayBePaid) return isOffline ? 'retryByApp' : 'settled';
      // Do not repeat the order by itself while the chat shows "Try again", which would vanish just
      // as the user presses it. A job that is known to run needs no new order, so the app can
      // continue to wait for it.
      const isJobKnown = outcome.jobState === 'submitted';
      const canUserRetry = outcome.kind === 'failed' && isChatOpen && !isOffline;
      return canUserRetry && !isJobKnown ? 'retryByUser' : 'retryByApp';
    }
  }
}
