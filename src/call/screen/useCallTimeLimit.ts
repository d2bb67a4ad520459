import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { waitWithTimeout } from '@/core/api';
import { toast } from '@/platform/toast';
import type { TrtcCall } from '../run';
import { playEndSound } from './playEndSound';
import type { AddCallRecord } from './useCallRecord';
import type { CallProgress } from './useCallStage';
import type { LeaveCall } from './useLeaveCall';
import { CALL_TOAST_OPTIONS } from './useNetworkWarning';

/** The toast about purchased minutes replaces the one about used-up minutes. */
export const CALL_MINUTES_TOAST_ID = 'call-minutes';

interface TimeLimitOptions {
  call: TrtcCall;
  /** The duration of the call so far. */
  seconds: number;
  progress: CallProgress;
  addCallRecord: AddCallRecord;
  leave: LeaveCall;
}

/**
 * Ends the session when the call's time is up. If the user has no minutes left, the screen stays
 * open and offers more. Otherwise it closes.
 */
export function useCallTimeLimit(options: TimeLimitOptions): void {
  const { call, seconds, progress, addCallRecord, leave } = options;
  const { t } = useTranslation();
  const { stage, minutes } = progress;
  const maxSeconds = Math.min(minutes * 60, call.session?.maxDurationSeconds ?? Infinity);
  const isOverLimit = call.connectedAt !== undefined && seconds >= maxSeconds;
  const isTimeUp = stage === 'calling' && (call.quotaExhausted || isOverLimit);

  const endSession = useEffectEvent(async () => {
    progress.pause();
    const message = call.connectionLostAt ? '连接已断开，通话已结束' : '通话已结束';
    const ending = call.pauseSession();
    if (call.connectedAt) void addCallRecord(ending);
    const { whenStopped } = await ending;
    // The server subtracts the used minutes only when it stops the session.
    if (whenStopped) await waitWithTimeout(whenStopped);
    const minutesLeft = await progress.fetchMinutes();
    if (!minutesLeft) {
      progress.stopWithoutMinutes();
      return;
    }
    // eslint-disable-next-line house/no-late-steps -- "leave" only closes this screen, and only once.
    const hasLeft = leave({ isRecorded: true });
    if (hasLeft) toast(t(message), CALL_TOAST_OPTIONS);
  });
  useEffect(() => {
    if (isTimeUp) void endSession();
  }, [isTimeUp]);

  const showUsedUp = useEffectEvent(() => {
    toast(t('语音通话额度已用尽'), { id: CALL_MINUTES_TOAST_ID });
  });
  useEffect(() => {
    if (stage !== 'minutesUsedUp') return;
    showUsedUp();
    void playEndSound();
  }, [stage]);
}
