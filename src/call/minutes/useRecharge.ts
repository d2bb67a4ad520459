import { useEffect, useEffectEvent, useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import { tellOnce } from '@/core/api';
import { hasAtLeast } from '@/core/balance';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { orderCallMinutes, useConfirmedPurchase, type TrtcStoreProduct } from '@/economy';
import { toast } from '@/platform/toast';
import { useIsOpen } from '@/ui/kit/useIsOpen';
import {
  ensureVoiceCallSessionId,
  getVoiceCallRechargeOptionLabel,
  getVoiceCallTrackPayload,
  VOICE_CALL_PAYMENT_TYPE,
} from '../session';

/** Call minutes on sale. */
interface PackageOption {
  productId: string;
  minutes: number;
  pirraPrice: number;
}

export interface RechargeCall {
  roleId?: string;
  roleTitle?: string;
  /** The session's id, once there is one. */
  callId?: string;
  /** The minutes are paid for, and the call can go on. */
  onPurchase: (option: PackageOption, purchaseId: string) => Promise<void> | void;
  /** A purchase has ended that may be an earlier call's, which was left while it paid. */
  onPurchaseOver: () => void;
}

const toOption = ({ id, callMinutes, price }: TrtcStoreProduct): PackageOption => ({
  productId: id,
  minutes: callMinutes,
  pirraPrice: price,
});

const ensureSessionId = () =>
  ensureVoiceCallSessionId(sensorTrack.session_id, () => sensorTrack.updateSessionId());

/** Sells a package while the sheet is open. */
export function useRecharge(
  product: TrtcStoreProduct | undefined,
  { roleId, roleTitle, callId, onPurchase, onPurchaseOver }: RechargeCall,
) {
  const isOpen = useIsOpen();
  const [isChecking, setIsChecking] = useState(false);

  const describe = (payment: { ref?: string; content?: string }, reason?: string) =>
    getVoiceCallTrackPayload(
      { roleId, roleTitle, callId },
      {
        includeContentType: true,
        contentInfo: { content: reason },
        paymentInfo: { ...payment, type: VOICE_CALL_PAYMENT_TYPE },
      },
    );

  useEffect(() => {
    ensureSessionId();
    sensorTrack.view('consume_window_view', describe({ ref: 'insufficient_balance' }));
    // eslint-disable-next-line react-hooks/exhaustive-deps -- Once for each call that it is about.
  }, [roleId, roleTitle, callId]);

  async function buy(): Promise<void> {
    if (!product) return;
    const option = toOption(product);
    const payment = { content: getVoiceCallRechargeOptionLabel(option) };
    sensorTrack.click('consume_click', describe(payment));
    const order = await orderCallMinutes(product);
    if (!order) return;
    if (!order.isPaid) {
      const { failure } = order;
      if (failure) sensorTrack.click('consume_failed', describe(payment, failure.reason));
      tellOnce(failure?.error, order.words);
      return;
    }
    if (!isOpen.current) {
      // The user has left the call meanwhile. It must not begin anew by itself.
      const values = { count: option.minutes };
      toast.success(i18n.t('购买成功，{{count}}分钟通话时长已到账~', values));
      return;
    }
    try {
      await onPurchase(option, order.purchaseId);
    } catch (error) {
      logger.error('The call did not go on after a purchase:', error);
    }
  }
  const { ask, ...purchase } = useConfirmedPurchase(buy);
  const { isPurchasing } = purchase;

  const lookForMinutes = useEffectEvent(onPurchaseOver);
  useEffect(() => (isPurchasing ? () => lookForMinutes() : undefined), [isPurchasing]);

  async function choose(): Promise<void> {
    if (!product) return;
    ensureSessionId();
    const content = getVoiceCallRechargeOptionLabel(toOption(product));
    sensorTrack.click('consume_window_click', describe({ content }));
    // The server may be asked for the balance.
    setIsChecking(true);
    const suffices = await hasAtLeast(product.price);
    setIsChecking(false);
    if (suffices) ask();
  }

  return { ...purchase, isChecking, choose };
}
