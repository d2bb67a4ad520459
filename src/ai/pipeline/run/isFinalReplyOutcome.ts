import type { ReplyOutcome } from '../types';

type FinalReplyOutcome =
  | { kind: 'replied' | 'blockedUser' | 'storyModeChanged' }
  | { kind: 'cancelled' | 'failed'; jobState: 'ended' };

/**
 * Whether the paid request for a reply has ended: the AI has responded, or the request has failed
 * for good. The next request then needs a new idempotency key, because the server returns the same
 * result for the same key.
 */
export function isFinalReplyOutcome(outcome: ReplyOutcome): outcome is FinalReplyOutcome {
  switch (outcome.kind) {
    case 'replied':
    case 'blockedUser':
    case 'storyModeChanged':
      return true;
    case 'cancelled':
    case 'failed':
      return outcome.jobState === 'ended';
    case 'decided':
    case 'postponed':
    case 'roleMissing':
    case 'busy':
    case 'offline':
      return false;
  }
}
