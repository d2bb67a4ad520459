import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { runInBackground } from '@/core/diagnostics';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { useIsMounted } from '@/ui/kit/useIsMounted';
import { CALL_MINUTES_TOAST_ID } from '../minutes/buyMinutesForCall';
import type { CallEndResult, VoiceCall } from '../run';
import type { CallProgress } from './callProgress';
import { findCallEndEvent, type CallEndEvent } from './findCallEndEvent';
import { playOutOfMinutesSound } from './playOutOfMinutesSound';
import { useAddCallRecord } from './useAddCallRecord';
import { useEndCallOnce, type EndCallFunction } from './useEndCallOnce';
import { CALL_INTERRUPTION_TOAST_OPTIONS } from './useNetworkWarning';

interface CallEndOptions {
  contact: Contact;
  call: VoiceCall;
  /** The duration of the call so far, in seconds. */
  seconds: number;
  progress: CallProgress;
  /** Resolves to the remaining call minutes. If there are none, the screen offers more minutes. */
  checkMinutesAfterPause: (pausing: Promise<CallEndResult>) => Promise<number>;
}

/**
 * Returns the function that ends the call, adds its record to the chat and closes the screen. Also
 * handles the events that end or pause a call without user action.
 */
export function useCallEnd({
  contact,
  call,
  seconds,
  progress,
  checkMinutesAfterPause,
}: CallEndOptions): EndCallFunction {
  const { t } = useTranslation();
  const isMounted = useIsMounted();
  const addCallRecord = useAddCallRecord(contact);

  // Add a record only in these two stages. In the other stages, no call has started, or the record
  // was added when the call paused. If the user leaves during "checking", the record shows a
  // cancelled call.
  const isCalling = progress.stage === 'checking' || progress.stage === 'calling';
  const endCall = useEndCallOnce(() => {
    const ending = call.hangup();
    // Neither `hangup` nor `addCallRecord` may wait for the server, because the browser may be
    // closing the page.
    if (isCalling && !call.startRejected) void addCallRecord(ending);
  });

  async function pauseAtTimeLimit(): Promise<void> {
    const wasDisconnected = call.connectionLostAt !== undefined;
    const pausing = call.pauseSession();
    // Add the record now, not when the screen closes. If the user buys more minutes and continues
    // the call, a new transcript begins, and the earlier one would be lost.
    if (call.connectedAt !== undefined) void addCallRecord(pausing);
    const minutesLeft = await checkMinutesAfterPause(pausing);
    if (!isMounted()) return;
    if (minutesLeft > 0) {
      const text = wasDisconnected ? t('连接已断开，通话已结束') : t('通话已结束');
      endCall(() => toast(text, CALL_INTERRUPTION_TOAST_OPTIONS));
      return;
    }
    toast(t('语音通话额度已用尽'), { id: CALL_MINUTES_TOAST_ID });
    runInBackground(playOutOfMinutesSound(), { module: 'call', operation: 'playEndSound' });
  }

  const handleEvent = useEffectEvent((event: CallEndEvent) => {
    switch (event) {
      case 'refused':
        // Show no toast, because the API client has already shown the server's error message.
        endCall();
        return;
      case 'failed':
        endCall(() =>
          toast.error(call.errorText ?? t('通话已结束'), CALL_INTERRUPTION_TOAST_OPTIONS),
        );
        return;
      case 'userSilent':
        endCall(() => toast(t('超过 5 分钟未讲话，通话已自动结束')));
        return;
      case 'timeLimitReached':
        void pauseAtTimeLimit();
    }
  });
  // `event` is undefined again when the call continues after a purchase, so the effect also runs if
  // the same event occurs again.
  const event = findCallEndEvent(progress, call, seconds);
  useEffect(() => {
    if (event) handleEvent(event);
  }, [event]);

  return endCall;
}
