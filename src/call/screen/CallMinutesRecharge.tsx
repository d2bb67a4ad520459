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
  /** The id of the call's session. Undefined while no call is running. */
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
  // Keep the last id for the analytics events, because `sessionId` is already undefined when the
  // user buys minutes.
  const [lastSessionId, setLastSessionId] = useState(sessionId);
  if (sessionId && sessionId !== lastSessionId) setLastSessionId(sessionId);

  function completePurchase(option: CallMinutesPackage, purchaseId: string): void {
    const { minutes } = option;
    onPurchase(minutes);
    const call = { roleId, roleTitle, callId: lastSessionId };
    trackMinutesPurchaseSucceeded(call, option, purchaseId);
    toast.success(t(PURCHASE_SUCCESS_TEXT, { count: minutes }), { id: CALL_MINUTES_TOAST_ID });
  }

  return (
    <VoiceCallRechargeSheet
      show={isNeeded}
      roleId={roleId}
      roleTitle={roleTitle}
      callId={lastSessionId}
      onPurchase={completePurchase}
      refreshMinutes={refreshMinutes}
      onClose={() => {
        // End the analytics session of the purchase, which is not the session of the call.
        sensorTrack.clearSessionId();
        onClose();
      }}
    />
  );
}
