import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { showErrorToast } from '@/core/api';
import { ensureAffordableOrShowTopUp } from '@/core/balance';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import {
  orderAndPayForCallMinutes,
  usePurchaseConfirmation,
  type TrtcStoreProduct,
} from '@/economy';
import { toast } from '@/platform/toast';
import { useIsMounted } from '@/ui/kit/useIsMounted';
import {
  trackMinutesPackageOrdered,
  trackMinutesPackageSelected,
  trackMinutesPurchaseFailed,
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

/** A translation key. `count` is the number of purchased minutes. */
export const PURCHASE_SUCCESS_TEXT = '购买成功，{{count}}分钟通话时长已到账~';

const toCallMinutesPackage = ({
  id,
  callMinutes,
  price,
}: TrtcStoreProduct): CallMinutesPackage => ({
  productId: id,
  minutes: callMinutes,
  pirraPrice: price,
});

/**
 * Returns the state and the functions for buying the chosen package of call minutes. `choose`
 * checks the balance and asks the user for confirmation, and `confirmation.confirm` buys the
 * package. Both functions show failures as toasts, and never reject.
 */
export function useCallMinutesPurchaseSheet(
  product: TrtcStoreProduct | undefined,
  { roleId, roleTitle, callId, onPurchase, refreshMinutes }: CallMinutesPurchaseOptions,
) {
  const call = { roleId, roleTitle, callId };
  const isOpen = useIsMounted();
  const [isChecking, setIsChecking] = useState(false);

  useEffect(() => {
    trackMinutesPurchaseSheetShown({ roleId, roleTitle, callId });
  }, [roleId, roleTitle, callId]);

  async function buy(confirmedProduct: TrtcStoreProduct): Promise<void> {
    const option = toCallMinutesPackage(confirmedProduct);
    trackMinutesPackageOrdered(call, option);
    const order = await orderAndPayForCallMinutes(confirmedProduct);
    switch (order.kind) {
      case 'cancelled':
        return;
      case 'unaffordable':
        showErrorToast(undefined, order.message);
        return;
      case 'failed':
        trackMinutesPurchaseFailed(call, option, order.reason);
        showErrorToast(order.error, order.message);
        return;
      case 'paid':
        // There is no need to refetch the balance, because `orderAndPayForCallMinutes` has already
        // done so.
        if (isOpen()) await continueCall(option, order.purchaseId);
        else toast.success(i18n.t(PURCHASE_SUCCESS_TEXT, { count: option.minutes }));
    }
  }

  async function continueCall(option: CallMinutesPackage, purchaseId: string): Promise<void> {
    try {
      await onPurchase(option, purchaseId);
    } catch (error) {
      // Do not show this error to the user, because it would look as if the purchase had failed.
      logger.error('The call did not continue after a purchase:', error);
    }
  }

  const { ask, ...confirmation } = usePurchaseConfirmation(buy);
  useOnPurchaseEnd(confirmation.isPurchasing, refreshMinutes);

  async function checkBalanceAndAsk(): Promise<void> {
    if (!product) return;
    trackMinutesPackageSelected(call, toCallMinutesPackage(product));
    setIsChecking(true);
    try {
      // `ensureAffordableOrShowTopUp` never rejects. If the balance is too low, it also informs the
      // user.
      const isAffordable = await ensureAffordableOrShowTopUp(product.price);
      if (isAffordable && isOpen()) ask(product);
    } finally {
      setIsChecking(false);
    }
  }

  return { isChecking, choose: checkBalanceAndAsk, confirmation };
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
