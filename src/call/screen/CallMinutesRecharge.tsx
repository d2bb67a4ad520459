import { trackMinutesPurchaseSucceeded } from '../minutes/rechargeTracking';
import { VoiceCallRechargeSheet } from '../minutes/VoiceCallRechargeSheet';

interface CallMinutesRechargeProps {
  show: boolean;
  roleId: string;
  roleTitle: string;
  /** The `sessionId` of the call that has used up the minutes. Undefined before the first call. */
  callId?: string;
  /** Starts or continues the call with the purchased minutes. */
  onPurchase: (minutes: number) => void;
  /** Fetches the call minutes. Called when a purchase has ended, successfully or not. */
  refreshMinutes: () => void;
  onClose: () => void;
}

/** Sells call minutes to a user who has none left, and reports the purchase to analytics. */
export const CallMinutesRecharge = ({ onPurchase, ...sheet }: CallMinutesRechargeProps) => (
  <VoiceCallRechargeSheet
    {...sheet}
    onPurchase={(option, purchaseId) => {
      onPurchase(option.minutes);
      const { roleId, roleTitle, callId } = sheet;
      trackMinutesPurchaseSucceeded({ roleId, roleTitle, callId }, option, purchaseId);
    }}
  />
);
