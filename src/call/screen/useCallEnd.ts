import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from 'react-i18next';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import type { TrtcCall } from '../run';
import type { CallProgress } from './useCallStage';
import { useHandBack } from './useHandBack';
import { useLeaveCall } from './useLeaveCall';
import { CALL_TOAST } from './useNetworkWarning';
import { useTimeUp } from './useTimeUp';

interface CallEnd {
  contact: Contact;
  call: TrtcCall;
  seconds: number;
  progress: CallProgress;
}

/** Ends the call when it has to end by itself, and returns what ends it for the user. */
export function useCallEnd({ contact, call, seconds, progress }: CallEnd) {
  const { t } = useTranslation();
  const { stage } = progress;
  const handBack = useHandBack(contact, call);
  const owesRecord = (stage === 'checking' || stage === 'calling') && !call.startRejected;
  const leave = useLeaveCall({ call, owesRecord, handBack });
  useTimeUp({ call, seconds, progress, handBack, leave });

  const leaveRefused = useEffectEvent(() => leave());
  useEffect(() => {
    if (call.startRejected) leaveRefused();
  }, [call.startRejected]);

  const hasBrokenOff = call.phase === 'error' && call.connectedAt > 0;
  const leaveBroken = useEffectEvent(() => {
    leave();
    toast.error(call.errorText ?? t('通话已结束'), CALL_TOAST);
  });
  useEffect(() => {
    if (hasBrokenOff) leaveBroken();
  }, [hasBrokenOff]);

  const leaveSilent = useEffectEvent(() => {
    if (stage !== 'calling') return;
    leave();
    toast(t('超过 5 分钟未讲话，通话已自动结束'));
  });
  useEffect(() => {
    if (call.inactivityTimedOut) leaveSilent();
  }, [call.inactivityTimedOut]);

  return leave;
}
