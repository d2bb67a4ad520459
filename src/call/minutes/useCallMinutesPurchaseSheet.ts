import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import { hasBalanceOrShowToast } from '@/core/balance';
import { logger } from '@/core/diagnostics';
import { usePurchaseConfirmation, type TrtcStoreProduct } from '@/economy';
import { useIsMounted } from '@/ui/kit/useIsMounted';
import { buyMinutesForCall, toCallMinutesPackage } from './buyMinutesForCall';
import {
  trackMinutesPackageSelected,
  trackMinutesPurchaseSheetShown,
  type CallAnalyticsInfo,
  type CallMinutesPackage,
} from './rechargeTracking';

/** The call for which the user buys minutes, and callbacks for the purchase. */
export interface CallMinutesPurchaseOptions extends CallAnalyticsInfo {
  /** Continues the call. Called after a successful purchase, if the sheet is still open. */
  onPurchase: (option: CallMinutesPackage, purchaseId: string) => Promise<void> | void;
  /**
   * Fetches the user's call minutes again. Called after each attempt to buy minutes, even a failed
   * one, because the server may have completed the purchase. Not called if the sheet has closed.
   */
  refreshMinutes: () => void;
}

/**
 * Lets the user buy call minutes: `checkBalanceAndAsk` opens the confirmation, and
 * `confirmation.confirm` buys the package. Both show failures as toasts, and never reject.
 */
export function useCallMinutesPurchaseSheet({
  roleId,
  roleTitle,
  callId,
  onPurchase,
  refreshMinutes,
}: CallMinutesPurchaseOptions) {
  const call = { roleId, roleTitle, callId };
  // The sheet mounts its content only while it is open.
  const isOpen = useIsMounted();
  const [isChecking, setIsChecking] = useState(false);

  useEffect(() => {
    trackMinutesPurchaseSheetShown({ roleId, roleTitle, callId });
  }, [roleId, roleTitle, callId]);
  // End the analytics session of the purchase, which is not the session of the call.
  useEffect(() => () => sensorTrack.clearSessionId(), []);

  const { ask, ...confirmation } = usePurchaseConfirmation(async (product) => {
    const purchaseId = await buyMinutesForCall(call, product);
    if (!purchaseId || !isOpen()) return;
    try {
      await onPurchase(toCallMinutesPackage(product), purchaseId);
    } catch (error) {
      // Only log the error. The user already knows that the purchase has succeeded, and the call
      // shows its own errors.
      logger.error('The call did not continue after a purchase:', error);
    }
  });
  useOnPurchaseEnd(confirmation.isPurchasing, refreshMinutes);

  async function checkBalanceAndAsk(product: TrtcStoreProduct): Promise<void> {
    trackMinutesPackageSelected(call, toCallMinutesPackage(product));
    setIsChecking(true);
    try {
      const isAffordable = await hasBalanceOrShowToast(product.price);
      if (isAffordable && isOpen()) ask(product);
    } finally {
      setIsChecking(false);
    }
  }

  return { isBusy: isChecking || confirmation.isPurchasing, checkBalanceAndAsk, confirmation };
}

/**
 * Calls `onEnd` when a purchase has ended, even if the purchase began before this component was
 * mounted, in an earlier sheet.
 */
function useOnPurchaseEnd(isPurchasing: boolean, onEnd: () => void): void {
  const wasPurchasing = useRef(isPurchasing);
  const reportEnd = useEffectEvent(onEnd);
  useEffect(() => {
    if (wasPurchasing.current && !isPurchasing) reportEnd();
    wasPurchasing.current = isPurchasing;
  }, [isPurchasing]);
}
