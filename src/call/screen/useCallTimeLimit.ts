import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { waitWithTimeout } from '@/core/api';
import { runInBackground } from '@/core/diagnostics';
import { toast } from '@/platform/toast';
import type { TrtcCall } from '../run';
import { playEndSound } from './playEndSound';
import type { AddCallRecordFunction } from './useCallRecord';
import type { CallProgress } from './useCallStage';
import type { LeaveCallFunction } from './useLeaveCall';
import { CALL_TOAST_OPTIONS } from './useNetworkWarning';

/**
 * The id of the toasts about used-up and purchased minutes. A new toast replaces the previous toast
 * with the same id.
 */
export const CALL_MINUTES_TOAST_ID = 'call-minutes';

interface CallTimeLimitOptions {
  call: TrtcCall;
  /** The duration of the call so far, in seconds. */
  seconds: number;
  progress: CallProgress;
  addCallRecord: AddCallRecordFunction;
  leave: LeaveCallFunction;
}

/**
 * Ends the call when its time is up: the user has no call minutes left, or the call has reached the
 * server's time limit. If no minutes are left, the screen stays open and offers more minutes.
 */
export function useCallTimeLimit(options: CallTimeLimitOptions): void {
  const { call, seconds, progress, addCallRecord, leave } = options;
  const { t } = useTranslation();
  const { stage, minutes } = progress;
  const maxSeconds = Math.min(minutes * 60, call.session?.maxDurationSeconds ?? Infinity);
  const isOverLimit = call.connectedAt !== undefined && seconds >= maxSeconds;
  const isTimeUp = stage === 'calling' && (call.quotaExhausted || isOverLimit);

  // Never rejects: `call` and `progress` handle their own failures.
  const endSession = useEffectEvent(async () => {
    progress.pause();
    const message = call.connectionLostAt ? '连接已断开，通话已结束' : '通话已结束';
    // 1. Leave the room, and add the record of the call to the chat.
    const ending = call.pauseSession();
    if (call.connectedAt) void addCallRecord(ending);
    const { whenStopped } = await ending;
    // 2. Wait until the server has stopped the session. Only then does the server subtract the
    // minutes.
    if (whenStopped) await waitWithTimeout(whenStopped);
    // 3. If the user has no minutes left, offer more. Otherwise, close the screen.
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
    runInBackground(playEndSound(), { module: 'call', operation: 'playEndSound' });
  }, [stage]);
}
