import type { ReplyOutcome } from '@/ai';
import { decideRetry, type RetryDecision } from './decideRetry';

const answered: ReplyOutcome = { kind: 'answered', text: 'Hey' };
const failed: ReplyOutcome = { kind: 'failed' };
const refused: ReplyOutcome = { kind: 'failed', jobState: 'ended' };
const ordered: ReplyOutcome = { kind: 'failed', jobState: 'ordered' };
const submitted: ReplyOutcome = { kind: 'failed', jobState: 'submitted' };
const open = { isChatOpen: true };
const offline = { isOffline: true };

it.each<[string, ReplyOutcome, Parameters<typeof decideRetry>[1], RetryDecision]>([
  ['has come', answered, open, 'settled'],
  ['has come just before the network went', answered, offline, 'settled'],
  ['was a decision without an order', { kind: 'decided' }, open, 'settled'],
  ['was a decision that may have lacked a network', { kind: 'decided' }, offline, 'retryByApp'],
  ['came in a tab that no longer has the chats', answered, { isHandedOver: true }, 'retryByApp'],
  ['was refused as the session ended', refused, { isHandedOver: true }, 'retryByApp'],
  ['has to wait for what a picture shows', { kind: 'postponed' }, {}, 'retryByApp'],
  ['gave way to another one', { kind: 'skipped' }, open, 'settled'],
  ['gave way to another one, without a network', { kind: 'skipped' }, offline, 'retryByApp'],
  ['failed without a network', { kind: 'offline' }, {}, 'retryByApp'],
  ['failed before it was ordered', failed, open, 'settled'],
  ['failed before it was ordered, without a network', failed, offline, 'retryByApp'],
  ['failed before it was ordered again', failed, { ...open, wasOrdered: true }, 'retryByUser'],
  ['was refused', refused, open, 'settled'],
  ['was refused just before the network went', refused, offline, 'settled'],
  ['was refused though it had been ordered', refused, { ...open, wasOrdered: true }, 'settled'],
  ['may be ordered, without a network', ordered, offline, 'retryByApp'],
  ['may be ordered, and the user can try again', ordered, open, 'retryByUser'],
  ['may be ordered, and no chat shows the failure', ordered, {}, 'retryByApp'],
  ['is being written, without a network', submitted, offline, 'retryByApp'],
  ['takes longer to write than the app waits', submitted, open, 'retryByApp'],
  ['was ordered but is unwanted', { kind: 'cancelled', jobState: 'ordered' }, open, 'retryByApp'],
  ['is unwanted, and was never ordered', { kind: 'cancelled' }, open, 'settled'],
  ['is there but unwanted', { kind: 'cancelled', jobState: 'ended' }, open, 'settled'],
])('a reply that %s', (_, outcome, circumstances, decision) => {
  expect(decideRetry(outcome, circumstances)).toBe(decision);
});
