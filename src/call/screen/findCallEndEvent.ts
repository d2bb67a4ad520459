import type { VoiceCall } from '../run';
import type { CallProgress } from './callProgress';

/** Events that end or pause a running call without user action. */
export type CallEndEvent =
  /** The server has refused to start the call. */
  | 'refused'
  /** The call failed while connected. */
  | 'failed'
  /** The user has been silent for five minutes. */
  | 'userSilent'
  /** The call minutes seem to be used up, or the call has reached the server's maximum length. */
  | 'timeLimitReached';

type CallStatus = Pick<
  VoiceCall,
  'phase' | 'connectedAt' | 'session' | 'startRejected' | 'inactivityTimedOut' | 'quotaExhausted'
>;

/**
 * Returns the event that must end or pause the call now. `seconds` is the duration of the call so
 * far.
 */
export function findCallEndEvent(
  progress: CallProgress,
  call: CallStatus,
  seconds: number,
): CallEndEvent | undefined {
  if (progress.stage !== 'calling') return undefined;
  if (call.startRejected) return 'refused';
  const isConnected = call.connectedAt !== undefined;
  // If the call was not connected yet, the screen stays open and shows the error.
  if (call.phase === 'error' && isConnected) return 'failed';
  if (call.inactivityTimedOut) return 'userSilent';
  const maxSeconds = Math.min(progress.minutes * 60, call.session?.maxDurationSeconds ?? Infinity);
  const isOverLimit = isConnected && seconds >= maxSeconds;
  return call.quotaExhausted || isOverLimit ? 'timeLimitReached' : undefined;
}
