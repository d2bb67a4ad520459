import type { JobState, ReplyOutcome } from '@/ai';

/**
 * What happens to an owed reply after an attempt to get it:
 * - "settled": nobody asks for it again.
 * - "retryByApp": the app asks again as soon as it looks for owed replies.
 * - "retryByUser": the app asks again when the user presses "Try again" or reopens the chat.
 */
export type RetryDecision = 'settled' | 'retryByApp' | 'retryByUser';

interface Circumstances {
  /** The session has ended, or another tab has the chats. The next owner asks for the reply. */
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
  switch (outcome.kind) {
    case 'answered':
      return 'settled';
    case 'postponed':
    case 'offline':
      return 'retryByApp';
    case 'decided':
    case 'skipped':
      // Offline, the role could not really decide.
      return isOffline ? 'retryByApp' : 'settled';
    case 'cancelled':
      return decideByOrder(outcome.jobState, isOffline);
    case 'failed': {
      const jobState = outcome.jobState ?? (wasOrdered ? 'ordered' : undefined);
      // Repeating the order would hide "Try again" just as the user presses it.
      if (jobState === 'ordered' && !isOffline && isChatOpen) return 'retryByUser';
      return decideByOrder(jobState, isOffline);
    }
  }
}

/** What may be paid for is worth another attempt, and so is what only lacked a network. */
function decideByOrder(jobState: JobState | undefined, isOffline = false): RetryDecision {
  if (jobState === 'ended') return 'settled';
  const mayBePaid = jobState !== undefined;
  return mayBePaid || isOffline ? 'retryByApp' : 'settled';
}
