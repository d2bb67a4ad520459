import type { ReplyOutcome } from '../types';

type FinalReplyOutcome =
  | { kind: 'replied' | 'blockedUser' | 'storyModeChanged' }
  | { kind: 'cancelled' | 'failed'; jobState: 'ended' };

/**
 * Whether the paid request for a reply has ended. If so, the next request needs a new idempotency
 * key, because the old key would return the same result.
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
