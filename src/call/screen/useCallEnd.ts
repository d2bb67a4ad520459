import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from 'react-i18next';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import type { TrtcCall } from '../run';
import { useCallRecord } from './useCallRecord';
import type { CallProgress } from './useCallStage';
import { useCallTimeLimit } from './useCallTimeLimit';
import { useLeaveCall, type LeaveCallFunction } from './useLeaveCall';
import { CALL_TOAST_OPTIONS } from './useNetworkWarning';

interface CallEndOptions {
  contact: Contact;
  call: TrtcCall;
  /** The duration of the call so far, in seconds. */
  seconds: number;
  progress: CallProgress;
}

/**
 * Ends the call and closes its screen when the server refuses the call, the connection fails, the
 * user is silent for five minutes or the time is up. Returns the function for the buttons that end
 * the call.
 */
export function useCallEnd({
  contact,
  call,
  seconds,
  progress,
}: CallEndOptions): LeaveCallFunction {
  const { t } = useTranslation();
  const { stage } = progress;
  const addCallRecord = useCallRecord(contact, call);
  const needsRecord = (stage === 'checking' || stage === 'calling') && !call.startRejected;
  const leave = useLeaveCall({ call, needsRecord, addCallRecord });
  useCallTimeLimit({ call, seconds, progress, addCallRecord, leave });

  const leaveRefusedCall = useEffectEvent(() => leave());
  useEffect(() => {
    if (call.startRejected) leaveRefusedCall();
  }, [call.startRejected]);

  // If the call fails before it is connected, the screen stays open and shows the error.
  const hasFailedWhileConnected = call.phase === 'error' && call.connectedAt !== undefined;
  const leaveFailedCall = useEffectEvent(() => {
    leave();
    toast.error(call.errorText ?? t('通话已结束'), CALL_TOAST_OPTIONS);
  });
  useEffect(() => {
    if (hasFailedWhileConnected) leaveFailedCall();
  }, [hasFailedWhileConnected]);

  const leaveInactiveCall = useEffectEvent(() => {
    if (stage !== 'calling') return;
    leave();
    toast(t('超过 5 分钟未讲话，通话已自动结束'));
  });
  useEffect(() => {
    if (call.inactivityTimedOut) leaveInactiveCall();
  }, [call.inactivityTimedOut]);

  return leave;
}
