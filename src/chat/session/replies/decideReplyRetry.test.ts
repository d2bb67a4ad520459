import type { ReplyOutcome } from '@/ai';
import { decideReplyRetry, type ReplyRetryDecision } from './decideReplyRetry';

const replied: ReplyOutcome = { kind: 'replied' };
const busy: ReplyOutcome = { kind: 'busy' };
const failed: ReplyOutcome = { kind: 'failed' };
const refused: ReplyOutcome = { kind: 'failed', jobState: 'ended' };
const ordered: ReplyOutcome = { kind: 'failed', jobState: 'ordered' };
const submitted: ReplyOutcome = { kind: 'failed', jobState: 'submitted' };
const open = { isChatOpen: true };
const offline = { isOffline: true };

it.each<[string, ReplyOutcome, Parameters<typeof decideReplyRetry>[1], ReplyRetryDecision]>([
  ['has arrived', replied, open, 'settled'],
  ['arrived just before the network was lost', replied, offline, 'settled'],
  ['has the role block the user', { kind: 'blockedUser' }, open, 'settled'],
  ['has the wrong form for a new story', { kind: 'storyModeChanged' }, open, 'settled'],
  ['is replaced by a decision', { kind: 'decided' }, open, 'settled'],
  ['is replaced by a decision made offline', { kind: 'decided' }, offline, 'retryByApp'],
  ['arrived in a tab that no longer has the chats', replied, { isHandedOver: true }, 'retryByApp'],
  ['was refused as the session ended', refused, { isHandedOver: true }, 'retryByApp'],
  ['waits for the description of an image', { kind: 'postponed' }, {}, 'retryByApp'],
  ['is asked for before the role is loaded', { kind: 'roleMissing' }, open, 'retryByApp'],
  ['gave way to another reply', busy, open, 'settled'],
  ['gave way to another reply, offline', busy, offline, 'retryByApp'],
  ['failed offline', { kind: 'offline' }, {}, 'retryByApp'],
  ['failed before it was ordered', failed, open, 'settled'],
  ['failed before it was ordered, offline', failed, offline, 'retryByApp'],
  ['failed before it was ordered again', failed, { ...open, wasOrdered: true }, 'retryByUser'],
  ['was refused', refused, open, 'settled'],
  ['was refused just before the network was lost', refused, offline, 'settled'],
  ['was refused in a second attempt', refused, { ...open, wasOrdered: true }, 'settled'],
  ['may be ordered, offline', ordered, offline, 'retryByApp'],
  ['may be ordered, while the chat shows the failure', ordered, open, 'retryByUser'],
  ['may be ordered, while the chat is closed', ordered, {}, 'retryByApp'],
  ['is being written, offline', submitted, offline, 'retryByApp'],
  ['takes longer to write than the app waits', submitted, open, 'retryByApp'],
  ['was cancelled after the order', { kind: 'cancelled', jobState: 'ordered' }, open, 'retryByApp'],
  ['was cancelled before the order', { kind: 'cancelled' }, open, 'settled'],
  [
    'arrived while the chat was being cleared, which may fail',
    { kind: 'cancelled', jobState: 'ended' },
    open,
    'retryByApp',
  ],
])('a reply that %s', (_, outcome, circumstances, decision) => {
  expect(decideReplyRetry(outcome, circumstances)).toBe(decision);
});
