import { getFailureReason } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { i18n } from '@/core/i18n';
import { orderAndPayForCallMinutes, type TrtcStoreProduct } from '@/economy';
import { toast } from '@/platform/toast';
import {
  trackMinutesPackageOrdered,
  trackMinutesPurchaseFailed,
  type CallAnalyticsInfo,
  type CallMinutesPackage,
} from './rechargeTracking';

/**
 * The id of the toasts about the call minutes of a running call. A new toast replaces the previous
 * toast with the same id.
 */
export const CALL_MINUTES_TOAST_ID = 'call-minutes';

export const toCallMinutesPackage = ({
  id,
  callMinutes,
  price,
}: TrtcStoreProduct): CallMinutesPackage => ({
  productId: id,
  minutes: callMinutes,
  pirraPrice: price,
});

/**
 * Buys a package of call minutes for a call, and shows the result in a toast. Resolves to the id of
 * the purchase, or to undefined if nothing was bought. Never rejects.
 */
export async function buyMinutesForCall(
  call: CallAnalyticsInfo,
  product: TrtcStoreProduct,
): Promise<string | undefined> {
  const minutesPackage = toCallMinutesPackage(product);
  trackMinutesPackageOrdered(call, minutesPackage);
  const order = await orderAndPayForCallMinutes(product);
  switch (order.kind) {
    case 'cancelled':
      return undefined;
    case 'unaffordable':
      showErrorToast(undefined, order.message);
      return undefined;
    case 'failed':
      trackMinutesPurchaseFailed(call, minutesPackage, getFailureReason(order.error));
      showErrorToast(order.error, order.message);
      return undefined;
    case 'paid':
      // Show this toast before the call continues. If the call fails to continue, the user must
      // know that the purchase has succeeded, and not pay again.
      showPaymentToast(product.callMinutes, order.areMinutesDelayed);
      return order.purchaseId;
  }
}

function showPaymentToast(minutes: number, areMinutesDelayed: boolean): void {
  const options = { id: CALL_MINUTES_TOAST_ID };
  if (areMinutesDelayed) toast.error(i18n.t('购买成功，但时长到账延迟，请稍后刷新重试'), options);
  else toast.success(i18n.t('购买成功，{{count}}分钟通话时长已到账~', { count: minutes }), options);
}
