import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { waitWithTimeout } from '@/core/api';
import { runInBackground } from '@/core/diagnostics';
import { toast } from '@/platform/toast';
import type { CallEndResult, TrtcCall } from '../run';
import { playEndSound } from './playEndSound';
import type { AddCallRecordFunction } from './useAddCallRecord';
import type { CallProgress } from './useCallProgress';
import type { LeaveCallFunction } from './useLeaveCall';
import { CALL_MINUTES_TOAST_ID, CALL_TOAST_OPTIONS } from './useNetworkWarning';

interface CallTimeLimitOptions {
  call: TrtcCall;
  /** The duration of the call so far, in seconds. */
  seconds: number;
  progress: CallProgress;
  addCallRecord: AddCallRecordFunction;
  leave: LeaveCallFunction;
}

/**
 * Ends the session when its time is up: the user has no call minutes left, or the call has reached
 * the server's time limit. If no minutes are left, the screen stays open and offers more minutes.
 * Otherwise, the screen closes.
 */
export function useCallTimeLimit(options: CallTimeLimitOptions): void {
  const { call, seconds, progress, addCallRecord, leave } = options;
  const { t } = useTranslation();
  const { stage, minutes } = progress;
  const maxSeconds = Math.min(minutes * 60, call.session?.maxDurationSeconds ?? Infinity);
  const isOverLimit = call.connectedAt !== undefined && seconds >= maxSeconds;
  const isTimeUp = stage === 'calling' && (call.quotaExhausted || isOverLimit);

  const endSession = useEffectEvent(() => {
    const ending = call.pauseSession();
    if (call.connectedAt) void addCallRecord(call, ending);
    void progress.pauseAtTimeLimit({
      whenCharged: waitUntilCharged(ending),
      wasDisconnected: call.connectionLostAt !== undefined,
    });
  });
  useEffect(() => {
    if (isTimeUp) endSession();
  }, [isTimeUp]);

  // `pauseAtTimeLimit` sets the stage to "timeUp", which closes the screen, or to "minutesUsedUp",
  // which offers more minutes.
  const closeScreen = useEffectEvent(() => {
    const message = progress.wasDisconnected ? '连接已断开，通话已结束' : '通话已结束';
    const hasLeft = leave();
    if (hasLeft) toast(t(message), CALL_TOAST_OPTIONS);
  });
  const offerMinutes = useEffectEvent(() => {
    toast(t('语音通话额度已用尽'), { id: CALL_MINUTES_TOAST_ID });
    runInBackground(playEndSound(), { module: 'call', operation: 'playEndSound' });
  });
  useEffect(() => {
    if (stage === 'timeUp') closeScreen();
    if (stage === 'minutesUsedUp') offerMinutes();
  }, [stage]);
}

/**
 * Waits until the server has stopped the session, because the server subtracts the call minutes at
 * that time. If the server is slow, resolves after a timeout.
 */
async function waitUntilCharged(ending: Promise<CallEndResult>): Promise<void> {
  const { whenStopped } = await ending;
  if (whenStopped) await waitWithTimeout(whenStopped);
}
