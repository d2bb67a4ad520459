import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { toast } from '@/platform/toast';
import type { PackageOption } from '../minutes/useRecharge';
import { VoiceCallRechargeSheet } from '../minutes/VoiceCallRechargeSheet';
import {
  getVoiceCallRechargeOptionLabel,
  getVoiceCallTrackPayload,
  VOICE_CALL_PAYMENT_TYPE,
} from '../session';
import type { CallProgress } from './useCallStage';
import { CALL_MINUTES_TOAST_ID } from './useCallTimeLimit';

interface MoreMinutesProps {
  roleId: string;
  roleTitle: string;
  /** The id of the running session. */
  sessionId?: string;
  progress: CallProgress;
  onClose: () => void;
}

/** Sells call minutes to a user who has none left. The call starts or continues after a purchase. */
export function MoreMinutes({ roleId, roleTitle, sessionId, progress, onClose }: MoreMinutesProps) {
  const { t } = useTranslation();
  // Keep the id of the last session, which has ended by the time the sheet opens.
  const [callId, setCallId] = useState(sessionId);
  if (sessionId && sessionId !== callId) setCallId(sessionId);

  function continueCall(option: PackageOption, purchaseId: string): void {
    void progress.beginWithPurchase(option.minutes);
    const paymentInfo = {
      id: purchaseId,
      content: getVoiceCallRechargeOptionLabel(option),
      type: VOICE_CALL_PAYMENT_TYPE,
    };
    const call = { roleId, roleTitle, callId };
    sensorTrack.track('consume_success', getVoiceCallTrackPayload(call, { paymentInfo }));
    const message = t('购买成功，{{count}}分钟通话时长已到账~', { count: option.minutes });
    toast.success(message, { id: CALL_MINUTES_TOAST_ID });
  }

  return (
    <VoiceCallRechargeSheet
      show={progress.needsMinutes}
      roleId={roleId}
      roleTitle={roleTitle}
      callId={callId}
      onPurchase={continueCall}
      onPurchaseEnd={() => void progress.checkAgain()}
      onClose={() => {
        sensorTrack.clearSessionId();
        onClose();
      }}
    />
  );
}
