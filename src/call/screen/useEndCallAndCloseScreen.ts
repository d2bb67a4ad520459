import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { runInBackground } from '@/core/diagnostics';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import type { VoiceCall } from '../run';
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
 * Whether the chat still needs a record of the call if the user leaves the screen in this stage.
 */
const NEEDS_CALL_RECORD_BY_STAGE: Readonly<Record<CallStage, boolean>> = {
  checking: true,
  calling: true,
  // In these three stages, no call starts until the user acts, so there is nothing to record.
  waitingForPress: false,
  microphoneRefused: false,
  noMinutes: false,
  // In these three stages, `pauseAtTimeLimit` has already paused the call and added its record. If
  // the call was never connected, it gets no record.
  pausing: false,
  endedWithMinutesLeft: false,
  minutesUsedUp: false,
};

/**
 * Returns the function that ends the call, adds its record to the chat and closes the screen. Also
 * reacts to events that end the call without user action (`CallEndEvent`).
 */
export function useEndCallAndCloseScreen({
  contact,
  call,
  seconds,
  progress,
}: CallEndOptions): TryLeaveCallFunction {
  const { t } = useTranslation();
  const addCallRecord = useAddCallRecord(contact);
  const needsRecord = NEEDS_CALL_RECORD_BY_STAGE[progress.stage] && !call.startRejected;
  const leave = useLeaveCall({ call, needsRecord, addCallRecord });

  /**
   * Pauses the call at its time limit, and adds a record of the call to the chat. Adds the record
   * now, not when the screen closes, because the user may first buy more minutes and continue the
   * call.
   */
  function pauseAtTimeLimit(): void {
    const ending = call.pauseSession();
    if (call.connectedAt) void addCallRecord(call, ending);
    const wasDisconnected = call.connectionLostAt !== undefined;
    void progress.pauseAtTimeLimit(ending, { wasDisconnected });
  }

  /**
   * Ends the call and shows why. If the call had already ended, `leave` returns false, and no toast
   * appears.
   */
  function leaveAndExplain(showToast: () => void): void {
    const hasLeft = leave();
    if (hasLeft) showToast();
  }

  const handleEvent = useEffectEvent((event: CallEndEvent) => {
    switch (event) {
      case 'refused':
        // Show no toast, because the API client has already shown the error message of the server.
        leave();
        return;
      case 'failed':
        leaveAndExplain(() =>
          toast.error(call.errorText ?? t('通话已结束'), CALL_INTERRUPTION_TOAST_OPTIONS),
        );
        return;
      case 'userSilent':
        leaveAndExplain(() => toast(t('超过 5 分钟未讲话，通话已自动结束')));
        return;
      case 'timeLimitReached':
        pauseAtTimeLimit();
        return;
      case 'endedWithMinutesLeft':
        leaveAndExplain(() => {
          const message = progress.wasDisconnected ? '连接已断开，通话已结束' : '通话已结束';
          toast(t(message), CALL_INTERRUPTION_TOAST_OPTIONS);
        });
        return;
      case 'minutesUsedUp':
        toast(t('语音通话额度已用尽'), { id: CALL_MINUTES_TOAST_ID });
        runInBackground(playOutOfMinutesSound(), { module: 'call', operation: 'playEndSound' });
    }
  });
  // Handle each event once, when it first appears. `event` is undefined again when the user has
  // bought minutes and continues the call, so the effect also runs if the same event occurs again.
  const event = findCallEndEvent(call, progress, seconds);
  useEffect(() => {
    if (event) handleEvent(event);
  }, [event]);

  return leave;
}

/** Events that end a call without user action. */
type CallEndEvent =
  /** The server has refused to start the call. The screen closes. */
  | 'refused'
  /** The call failed while connected. The screen closes. */
  | 'failed'
  /** The user has been silent for five minutes. The screen closes. */
  | 'userSilent'
  /**
   * The call minutes seem to be used up, or the call has reached the server's maximum length. The
   * call pauses while the app fetches the remaining minutes. One of the next two events follows.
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
  // After an error, close the screen only if the call was connected. Otherwise, the screen stays
  // open and shows the error.
  const isConnected = call.connectedAt !== undefined;
  if (call.phase === 'error' && isConnected) return 'failed';
  if (stage === 'endedWithMinutesLeft' || stage === 'minutesUsedUp') return stage;
  if (stage !== 'calling') return undefined;

  if (call.inactivityTimedOut) return 'userSilent';
  const maxSeconds = Math.min(minutes * 60, call.session?.maxDurationSeconds ?? Infinity);
  const isOverLimit = isConnected && seconds >= maxSeconds;
  return call.quotaExhausted || isOverLimit ? 'timeLimitReached' : undefined;
}
