import { useEffect, useEffectEvent, useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { checkBalanceCovers } from '@/core/balance';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { orderCallMinutes, useConfirmedPurchase, type TrtcStoreProduct } from '@/economy';
import { toast } from '@/platform/toast';
import { useIsMounted } from '@/ui/kit/useIsMounted';
import {
  ensureVoiceCallSessionId,
  getVoiceCallRechargeOptionLabel,
  getVoiceCallTrackPayload,
  VOICE_CALL_PAYMENT_TYPE,
} from '../session';

/** A package of call minutes that the user can buy. */
export interface CallMinutesPackage {
  productId: string;
  minutes: number;
  pirraPrice: number;
}

/** The call for which the user buys minutes. */
export interface CallRechargeOptions {
  roleId?: string;
  roleTitle?: string;
  /** The id of the call's last session, if there was one. */
  callId?: string;
  /** Called after a successful purchase, if the sheet is still open. Continues the call. */
  onPurchase: (option: CallMinutesPackage, purchaseId: string) => Promise<void> | void;
  /**
   * Called when a purchase has ended, whether or not it has succeeded. If the purchase began on the
   * screen of an earlier call, `onPurchase` is not called, although the user now has new minutes.
   */
  onPurchaseEnd: () => void;
}

const toCallMinutesPackage = ({
  id,
  callMinutes,
  price,
}: TrtcStoreProduct): CallMinutesPackage => ({
  productId: id,
  minutes: callMinutes,
  pirraPrice: price,
});

const ensureAnalyticsSessionId = () =>
  ensureVoiceCallSessionId(sensorTrack.session_id, () => sensorTrack.updateSessionId());

/**
 * Sells the chosen package of call minutes: `choose` checks the balance and asks for a
 * confirmation, and `confirm` buys the package. Both functions show failures as toasts, and never
 * reject.
 */
export function useRecharge(
  product: TrtcStoreProduct | undefined,
  { roleId, roleTitle, callId, onPurchase, onPurchaseEnd }: CallRechargeOptions,
) {
  const isOpen = useIsMounted();
  const [isChecking, setIsChecking] = useState(false);

  /** Returns the analytics properties of an event. */
  const getTrackProperties = (payment: { ref?: string; content?: string }, reason?: string) =>
    getVoiceCallTrackPayload(
      { roleId, roleTitle, callId },
      {
        includeContentType: true,
        contentInfo: { content: reason },
        paymentInfo: { ...payment, type: VOICE_CALL_PAYMENT_TYPE },
      },
    );

  useEffect(() => {
    ensureAnalyticsSessionId();
    sensorTrack.view('consume_window_view', getTrackProperties({ ref: 'insufficient_balance' }));
    // eslint-disable-next-line react-hooks/exhaustive-deps -- Track one view for each call.
  }, [roleId, roleTitle, callId]);

  async function buy(): Promise<void> {
    if (!product) return;
    const option = toCallMinutesPackage(product);
    const payment = { content: getVoiceCallRechargeOptionLabel(option) };
    sensorTrack.click('consume_click', getTrackProperties(payment));
    const order = await orderCallMinutes(product);
    if (order.kind === 'cancelled') return;
    if (order.kind === 'unaffordable') {
      showErrorToast(undefined, order.message);
      return;
    }
    if (order.kind === 'failed') {
      sensorTrack.click('consume_failed', getTrackProperties(payment, order.reason));
      showErrorToast(order.error, order.message);
      return;
    }
    if (!isOpen()) {
      // The user has left the call, so do not continue it.
      const message = i18n.t('购买成功，{{count}}分钟通话时长已到账~', { count: option.minutes });
      toast.success(message);
      return;
    }
    try {
      await onPurchase(option, order.purchaseId);
    } catch (error) {
      // The purchase has succeeded, so show no error about it.
      logger.error('The call did not continue after a purchase:', error);
    }
  }
  const { ask, ...purchase } = useConfirmedPurchase(buy);
  const { isPurchasing } = purchase;

  const reportPurchaseEnd = useEffectEvent(onPurchaseEnd);
  useEffect(() => {
    if (!isPurchasing) return undefined;
    // React runs this cleanup function when the purchase has ended.
    return () => reportPurchaseEnd();
  }, [isPurchasing]);

  /**
   * Asks for a confirmation if the balance is sufficient. If not, `checkBalanceCovers` informs the
   * user.
   */
  async function checkBalanceAndAsk(): Promise<void> {
    if (!product) return;
    ensureAnalyticsSessionId();
    const content = getVoiceCallRechargeOptionLabel(toCallMinutesPackage(product));
    sensorTrack.click('consume_window_click', getTrackProperties({ content }));
    setIsChecking(true);
    try {
      const isAffordable = await checkBalanceCovers(product.price);
      if (isAffordable) ask();
    } finally {
      setIsChecking(false);
    }
  }

  return { ...purchase, isChecking, choose: checkBalanceAndAsk };
}
