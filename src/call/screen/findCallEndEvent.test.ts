import type { AiConversationSession } from '../session';
import type { CallProgress } from './callProgress';
import { findCallEndEvent } from './findCallEndEvent';

type CallStatus = Parameters<typeof findCallEndEvent>[1];

const calling: CallProgress = { stage: 'calling', minutes: 5 };
const connected: CallStatus = {
  phase: 'joined',
  connectedAt: 1,
  startRejected: false,
  inactivityTimedOut: false,
  quotaExhausted: false,
};
const session = { maxDurationSeconds: 60 } as AiConversationSession;

test.each<[string, CallProgress, Partial<CallStatus>, number, string | undefined]>([
  ['a running call', calling, {}, 299, undefined],
  ['a call that has used all minutes', calling, {}, 300, 'timeLimitReached'],
  ["a call of the server's maximum length", calling, { session }, 60, 'timeLimitReached'],
  ['an error during the call', calling, { phase: 'error' }, 9, 'failed'],
  // The screen must stay open, so that the user can read the error.
  ['an error before the call', calling, { phase: 'error', connectedAt: undefined }, 0, undefined],
  // The screen must stay open, so that the user can buy minutes.
  ['an error after the call', { stage: 'noMinutes' }, { phase: 'error' }, 9, undefined],
])('finds the right event for %s', (_case, progress, changes, seconds, event) => {
  expect(findCallEndEvent(progress, { ...connected, ...changes }, seconds)).toBe(event);
});
