import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { runInBackground } from '@/core/diagnostics';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { CALL_MINUTES_TOAST_ID } from '../minutes/buyMinutesForCall';
import type { VoiceCall } from '../run';
import type { CallProgress, CallStage } from './callProgress';
import { findCallEndEvent, type CallEndEvent } from './findCallEndEvent';
import { playOutOfMinutesSound } from './playOutOfMinutesSound';
import { useAddCallRecord } from './useAddCallRecord';
import type { CallProgressActions } from './useCallProgress';
import { useLeaveCall, type TryLeaveCallFunction } from './useLeaveCall';
import { CALL_INTERRUPTION_TOAST_OPTIONS } from './useNetworkWarning';

/**
 * Stages in which the chat gets a record of the call when the user leaves. In all other stages, no
 * call has started, or `pauseCallAndAddRecord` has already handled the record.
 */
const STAGES_WITH_UNRECORDED_CALL: readonly CallStage[] = ['checking', 'calling'];

interface CallEndOptions {
  contact: Contact;
  call: VoiceCall;
  /** The duration of the call so far, in seconds. */
  seconds: number;
  progress: CallProgress;
  pauseAtTimeLimit: CallProgressActions['pauseAtTimeLimit'];
}

/**
 * Returns the function that ends the call, adds its record to the chat and closes the screen. Also
 * handles the events that end a call without user action.
 */
export function useEndCallAndCloseScreen({
  contact,
  call,
  seconds,
  progress,
  pauseAtTimeLimit,
}: CallEndOptions): TryLeaveCallFunction {
  const { t } = useTranslation();
  const addCallRecord = useAddCallRecord(contact);
  const needsRecord = STAGES_WITH_UNRECORDED_CALL.includes(progress.stage) && !call.startRejected;
  const leave = useLeaveCall(() => {
    const ending = call.hangup();
    // Neither `hangup` nor `addCallRecord` may wait for the server, because the browser may be
    // closing the page.
    if (needsRecord) void addCallRecord(call, ending);
  });

  /**
   * Adds the record now, not when the screen closes. If the user buys more minutes and continues
   * the call, a new transcript begins, and the earlier one would be lost.
   */
  function pauseCallAndAddRecord(): void {
    const pausing = call.pauseSession();
    if (call.connectedAt) void addCallRecord(call, pausing);
    void pauseAtTimeLimit(pausing, { wasDisconnected: call.connectionLostAt !== undefined });
  }

  const handleEvent = useEffectEvent((event: CallEndEvent) => {
    switch (event) {
      case 'refused':
        // Show no toast, because the API client has already shown the server's error message.
        leave();
        return;
      case 'failed':
        if (leave()) {
          toast.error(call.errorText ?? t('通话已结束'), CALL_INTERRUPTION_TOAST_OPTIONS);
        }
        return;
      case 'userSilent':
        if (leave()) toast(t('超过 5 分钟未讲话，通话已自动结束'));
        return;
      case 'timeLimitReached':
        pauseCallAndAddRecord();
        return;
      case 'endedWithMinutesLeft':
        if (leave()) toast(t('通话已结束'), CALL_INTERRUPTION_TOAST_OPTIONS);
        return;
      case 'disconnectedWithMinutesLeft':
        if (leave()) toast(t('连接已断开，通话已结束'), CALL_INTERRUPTION_TOAST_OPTIONS);
        return;
      case 'minutesUsedUp':
        // Do not call `leave`. The screen stays open, so that the user can buy more call minutes.
        toast(t('语音通话额度已用尽'), { id: CALL_MINUTES_TOAST_ID });
        runInBackground(playOutOfMinutesSound(), { module: 'call', operation: 'playEndSound' });
    }
  });
  // Handle each event once, when it first appears. `event` is undefined again when the user has
  // bought minutes and continues the call, so the effect also runs if the same event occurs again.
  const event = findCallEndEvent(progress, call, seconds);
  useEffect(() => {
    if (event) handleEvent(event);
  }, [event]);

  return leave;
}
