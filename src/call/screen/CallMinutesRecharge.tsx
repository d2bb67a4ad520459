import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { toast } from '@/platform/toast';
import {
  trackMinutesPurchaseSucceeded,
  type CallMinutesPackage,
} from '../minutes/rechargeTracking';
import { PURCHASE_SUCCESS_TEXT } from '../minutes/useCallMinutesPurchaseSheet';
import { VoiceCallRechargeSheet } from '../minutes/VoiceCallRechargeSheet';
import { CALL_MINUTES_TOAST_ID } from './useNetworkWarning';

interface CallMinutesRechargeProps {
  roleId: string;
  roleTitle: string;
  sessionId?: string;
  /** Whether to open the sheet that sells call minutes, because the user has none left. */
  isNeeded: boolean;
  /** Starts or continues the call with the purchased minutes. */
  onPurchase: (minutes: number) => void;
  /** Fetches the call minutes. Called when a purchase has ended, successfully or not. */
  refreshMinutes: () => void;
  onClose: () => void;
}

/** Sells call minutes to a user who has none left. */
export function CallMinutesRecharge({
  roleId,
  roleTitle,
  sessionId,
  isNeeded,
  onPurchase,
  refreshMinutes,
  onClose,
}: CallMinutesRechargeProps) {
  const { t } = useTranslation();
  // Keep the id of the last call for the analytics events. `sessionId` is already undefined when
  // the user buys minutes.
  const [callId, setCallId] = useState(sessionId);
  if (sessionId && sessionId !== callId) setCallId(sessionId);

  function completePurchase(option: CallMinutesPackage, purchaseId: string): void {
    const { minutes } = option;
    onPurchase(minutes);
    trackMinutesPurchaseSucceeded({ roleId, roleTitle, callId }, option, purchaseId);
    toast.success(t(PURCHASE_SUCCESS_TEXT, { count: minutes }), { id: CALL_MINUTES_TOAST_ID });
  }

  return (
    <VoiceCallRechargeSheet
      show={isNeeded}
      roleId={roleId}
      roleTitle={roleTitle}
      callId={callId}
      onPurchase={completePurchase}
      refreshMinutes={refreshMinutes}
      onClose={() => {
        sensorTrack.clearSessionId();
        onClose();
      }}
    />
  );
}
