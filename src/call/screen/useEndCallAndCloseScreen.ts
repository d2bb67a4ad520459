import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { waitWithTimeout } from '@/core/api';
import { runInBackground } from '@/core/diagnostics';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import type { CallEndResult, VoiceCall } from '../run';
import type { CallStage } from './callProgress';
import { playOutOfMinutesSound } from './playOutOfMinutesSound';
import { useAddCallRecord } from './useAddCallRecord';
import type { CallProgressWithActions } from './useCallProgress';
import { useLeaveCall, type TryLeaveCallFunction } from './useLeaveCall';
import { CALL_INTERRUPTION_TOAST_OPTIONS, CALL_MINUTES_TOAST_ID } from './useNetworkWarning';

interface CallEndOptions {
  contact: Contact;
  call: VoiceCall;
  /** The duration of the call so far, in seconds. */
  seconds: number;
  progress: CallProgressWithActions;
}

/**
 * Returns the function that ends the call, adds its record to the chat and closes the screen. Also
 * reacts when the call ends without an action of the user (`CallEndEvent`).
 */
export function useEndCallAndCloseScreen({
  contact,
  call,
  seconds,
  progress,
}: CallEndOptions): TryLeaveCallFunction {
  const { t } = useTranslation();
  const addCallRecord = useAddCallRecord(contact);
  const needsRecord = needsCallRecord(call, progress.stage);
  const leave = useLeaveCall({ call, needsRecord, addCallRecord });

  /**
   * Pauses the call at its time limit. Adds the call to the chat now, because the screen may stay
   * open, so that the user can buy more minutes.
   */
  function pauseAtTimeLimit(): void {
    const callEndResult = call.pauseSession();
    if (call.connectedAt) void addCallRecord(call, callEndResult);
    void progress.pauseAtTimeLimit({
      whenCharged: waitUntilCallMinutesAreDeducted(callEndResult),
      wasDisconnected: call.connectionLostAt !== undefined,
    });
  }

  const handleEvent = useEffectEvent((event: CallEndEvent) => {
    switch (event) {
      case 'refused':
        leave();
        return;
      case 'failed':
        leave();
        toast.error(call.errorText ?? t('通话已结束'), CALL_INTERRUPTION_TOAST_OPTIONS);
        return;
      case 'inactive':
        leave();
        toast(t('超过 5 分钟未讲话，通话已自动结束'));
        return;
      case 'timeLimitReached':
        pauseAtTimeLimit();
        return;
      case 'endedWithMinutesLeft': {
        const hasLeft = leave();
        const message = progress.wasDisconnected ? '连接已断开，通话已结束' : '通话已结束';
        if (hasLeft) toast(t(message), CALL_INTERRUPTION_TOAST_OPTIONS);
        return;
      }
      case 'minutesUsedUp':
        toast(t('语音通话额度已用尽'), { id: CALL_MINUTES_TOAST_ID });
        runInBackground(playOutOfMinutesSound(), { module: 'call', operation: 'playEndSound' });
    }
  });
  const event = findCallEndEvent(call, progress, seconds);
  useEffect(() => {
    if (event) handleEvent(event);
  }, [event]);

  return leave;
}

/** Events that end a call without an action of the user. */
type CallEndEvent =
  /** The server has refused to start the call. The screen closes. */
  | 'refused'
  /** The call has failed while it was connected. The screen closes. */
  | 'failed'
  /** The user has been silent for five minutes. The screen closes. */
  | 'inactive'
  /**
   * The user has no call minutes left, or the call has reached the server's time limit. The call
   * pauses while the app fetches the remaining minutes.
   */
  | 'timeLimitReached'
  /**
   * The call has ended, for example at the server's maximum length, but the user still has call
   * minutes. The screen closes.
   */
  | 'endedWithMinutesLeft'
  /** The user has no call minutes left. The screen stays open and sells more minutes. */
  | 'minutesUsedUp';

function findCallEndEvent(
  call: VoiceCall,
  { stage, minutes }: CallProgressWithActions,
  seconds: number,
): CallEndEvent | undefined {
  if (call.startRejected) return 'refused';
  // If the call fails before it is connected, the screen stays open and shows the error.
  const isConnected = call.connectedAt !== undefined;
  if (call.phase === 'error' && isConnected) return 'failed';
  if (stage === 'endedWithMinutesLeft' || stage === 'minutesUsedUp') return stage;
  if (stage !== 'calling') return undefined;

  if (call.inactivityTimedOut) return 'inactive';
  const maxSeconds = Math.min(minutes * 60, call.session?.maxDurationSeconds ?? Infinity);
  const isOverLimit = isConnected && seconds >= maxSeconds;
  return call.quotaExhausted || isOverLimit ? 'timeLimitReached' : undefined;
}

/** Whether the chat still needs a record of the call when the screen closes. */
function needsCallRecord({ startRejected }: VoiceCall, stage: CallStage): boolean {
  // Only add a record for a call that is starting or running. When a call reaches its time limit,
  // `pauseAtTimeLimit` adds the record.
  const isStartingOrRunning = stage === 'checking' || stage === 'calling';
  return isStartingOrRunning && !startRejected;
}

/**
 * Waits until the server has stopped the session, because the server subtracts the call minutes at
 * that time. If the server is slow, resolves after a timeout.
 */
async function waitUntilCallMinutesAreDeducted(
  callEndResult: Promise<CallEndResult>,
): Promise<void> {
  const { whenStopped } = await callEndResult;
  if (whenStopped) await waitWithTimeout(whenStopped);
}
