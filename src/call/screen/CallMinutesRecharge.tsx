import { useState } from 'react';
import {
  trackMinutesPurchaseSucceeded,
  type CallMinutesPackage,
} from '../minutes/rechargeTracking';
import { VoiceCallRechargeSheet } from '../minutes/VoiceCallRechargeSheet';

interface CallMinutesRechargeProps {
  roleId: string;
  roleTitle: string;
  /** The id of the call's session. Undefined while no call is running. */
  sessionId?: string;
  /** Whether the user has no call minutes left. If true, the sheet that sells minutes opens. */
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
  // Keep the last id for the analytics events, because `sessionId` is already undefined when the
  // user buys minutes.
  const [lastSessionId, setLastSessionId] = useState(sessionId);
  if (sessionId && sessionId !== lastSessionId) setLastSessionId(sessionId);

  function completePurchase(option: CallMinutesPackage, purchaseId: string): void {
    onPurchase(option.minutes);
    const call = { roleId, roleTitle, callId: lastSessionId };
    trackMinutesPurchaseSucceeded(call, option, purchaseId);
  }

  return (
    <VoiceCallRechargeSheet
      show={isNeeded}
      roleId={roleId}
      roleTitle={roleTitle}
      callId={lastSessionId}
      onPurchase={completePurchase}
      refreshMinutes={refreshMinutes}
      onClose={onClose}
    />
  );
}
