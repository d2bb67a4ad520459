import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { toast } from '@/platform/toast';
import { trackRechargeSuccess, type CallMinutesPackage } from '../minutes/rechargeTracking';
import { VoiceCallRechargeSheet } from '../minutes/VoiceCallRechargeSheet';
import { CALL_MINUTES_TOAST_ID } from './useNetworkWarning';

interface CallRechargeProps {
  roleId: string;
  roleTitle: string;
  sessionId?: string;
  /** Whether the user has no call minutes left, so that the sheet opens. */
  isNeeded: boolean;
  /** Starts or continues the call with the purchased minutes. */
  onPurchase: (minutes: number) => void;
  /** Called when a purchase has ended, whether or not it has succeeded. */
  onPurchaseEnd: () => void;
  onClose: () => void;
}

/** Sells call minutes to a user who has none left. */
export function CallRecharge({
  roleId,
  roleTitle,
  sessionId,
  isNeeded,
  onPurchase,
  onPurchaseEnd,
  onClose,
}: CallRechargeProps) {
  const { t } = useTranslation();
  // The session ends before the sheet opens, so keep the session's id for the analytics events.
  const [callId, setCallId] = useState(sessionId);
  if (sessionId && sessionId !== callId) setCallId(sessionId);

  function completePurchase(option: CallMinutesPackage, purchaseId: string): void {
    const { minutes } = option;
    onPurchase(minutes);
    trackRechargeSuccess({ roleId, roleTitle, callId }, option, purchaseId);
    const message = t('购买成功，{{count}}分钟通话时长已到账~', { count: minutes });
    toast.success(message, { id: CALL_MINUTES_TOAST_ID });
  }

  return (
    <VoiceCallRechargeSheet
      show={isNeeded}
      roleId={roleId}
      roleTitle={roleTitle}
      callId={callId}
      onPurchase={completePurchase}
      onPurchaseEnd={onPurchaseEnd}
      onClose={() => {
        sensorTrack.clearSessionId();
        onClose();
      }}
    />
  );
}
