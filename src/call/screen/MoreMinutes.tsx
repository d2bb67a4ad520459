import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { toast } from '@/platform/toast';
import { VoiceCallRechargeSheet } from '../minutes/VoiceCallRechargeSheet';
import {
  getVoiceCallRechargeOptionLabel,
  getVoiceCallTrackPayload,
  VOICE_CALL_PAYMENT_TYPE,
} from '../session';
import type { CallProgress } from './useCallStage';
import { CALL_MINUTES_TOAST } from './useTimeUp';

interface MoreMinutesProps {
  roleId: string;
  roleTitle: string;
  /** Of the session that runs. */
  sessionId?: string;
  progress: CallProgress;
  onClose: () => void;
}

/** Sells call minutes to a user who has none left. The call goes on with them. */
export function MoreMinutes({ roleId, roleTitle, sessionId, progress, onClose }: MoreMinutesProps) {
  const { t } = useTranslation();
  // The session is over by the time the sheet opens.
  const [callId, setCallId] = useState(sessionId);
  if (sessionId && sessionId !== callId) setCallId(sessionId);
  return (
    <VoiceCallRechargeSheet
      show={progress.isShort}
      roleId={roleId}
      roleTitle={roleTitle}
      callId={callId}
      onPurchase={(option, purchaseId) => {
        progress.beginWith(option.minutes);
        const paymentInfo = {
          id: purchaseId,
          content: getVoiceCallRechargeOptionLabel(option),
          type: VOICE_CALL_PAYMENT_TYPE,
        };
        const call = { roleId, roleTitle, callId };
        sensorTrack.track('consume_success', getVoiceCallTrackPayload(call, { paymentInfo }));
        const values = { count: option.minutes };
        toast.success(t('购买成功，{{count}}分钟通话时长已到账~', values), {
          id: CALL_MINUTES_TOAST,
        });
      }}
      onPurchaseOver={() => void progress.checkAgain()}
      onClose={() => {
        sensorTrack.clearSessionId();
        onClose();
      }}
    />
  );
}
