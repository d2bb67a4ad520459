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

export interface CallMinutesPackage {
  productId: string;
  minutes: number;
  pirraPrice: number;
}

/** The call for which the user buys minutes, and callbacks for the purchase. */
export interface CallRechargeOptions {
  roleId?: string;
  roleTitle?: string;
  /**
   * The id of the call's last session, for analytics. Undefined if the call has not had a session
   * yet.
   */
  callId?: string;
  /** Called after a successful purchase, if the sheet is still open. Continues the call. */
  onPurchase: (option: CallMinutesPackage, purchaseId: string) => Promise<void> | void;
  /**
   * Called when a purchase has ended, whether or not it has succeeded. The purchase may have begun
   * on the screen of an earlier call. In that case, the user now has new minutes, but `onPurchase`
   * is not called.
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

  /** Returns the properties of an analytics event about this call and its payment. */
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
      // The user has left the call, so only confirm the purchase, and do not continue the call.
      const message = i18n.t('购买成功，{{count}}分钟通话时长已到账~', { count: option.minutes });
      toast.success(message);
      return;
    }
    try {
      await onPurchase(option, order.purchaseId);
    } catch (error) {
      // The purchase has succeeded, so log this error instead of showing it.
      logger.error('The call did not continue after a purchase:', error);
    }
  }
  const { ask, ...purchase } = useConfirmedPurchase(buy);
  const { isPurchasing } = purchase;

  const reportPurchaseEnd = useEffectEvent(onPurchaseEnd);
  useEffect(() => {
    if (!isPurchasing) return undefined;
    // React calls this cleanup function when `isPurchasing` becomes false, which is the end of the
    // purchase.
    return () => reportPurchaseEnd();
  }, [isPurchasing]);

  /**
   * Asks the user to confirm the purchase if the balance is sufficient. If not,
   * `checkBalanceCovers` informs the user.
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
