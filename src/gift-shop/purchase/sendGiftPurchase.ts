import { getFailureReason } from '@/core/analytics';
import { getServerError } from '@/core/api';
import { hasBalanceOrShowToast } from '@/core/balance';
import { logger } from '@/core/diagnostics';
import { runAllDespiteErrors } from '@/core/diagnostics/runAllDespiteErrors';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { createTaskLock, getContacts } from '@/core/state';
import { toast } from '@/platform/toast';
import { watchCartDuringPayment } from '../cart/watchCartDuringPayment';
import type { CheckoutGifts } from './checkoutGifts';
import { createPurchaseResultTracker } from './createPurchaseResultTracker';
import { queueGiftMessagesForChat } from './queueGiftMessagesForChat';
import { createPendingOrder } from './pendingOrders';
import { placeGiftOrder, type GiftOrderOutcome } from './placeGiftOrder';

export interface GiftPurchase extends CheckoutGifts {
  contactId?: string;
  contactName?: string;
  message: string;
  /** The total price in Pirra, the app's currency. */
  totalPrice: number;
  /** Called when all checks on the device have passed, right before the order is sent. */
  onBeforeSend?: () => void;
  /** Called after a successful purchase, unless the session has ended in the meantime. */
  onSuccess?: () => void;
  /** Whether to remove the bought gifts from the cart. True by default. */
  clearCartOnSuccess?: boolean;
  trackPageName?: string;
}

/** Prevents a second payment while a payment is in progress, even from another screen. */
export const giftPurchaseLock = createTaskLock();

function getFailureText({ kind, error }: Exclude<GiftOrderOutcome, { kind: 'paid' }>): string {
  if (kind === 'unclear') return '没有收到回应，请先查看余额，再决定是否重新购买';
  return getServerError(error).message === 'WeeklyLimitReached'
    ? '该商品本周购买次数已达上限~'
    : '礼物赠送失败，请稍后再试';
}

/**
 * Call this after each order, even if the order has failed. The failure may mean that the loaded
 * data is outdated, for example after a purchase on another device.
 */
function reloadGiftsAndBalance(): void {
  void queryClient.invalidateQueries({ queryKey: [queryKeys.giftList] });
  void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });
}

/** Returns whether the user can buy the gifts. If not, shows the reason in a toast. */
async function canBuyOrShowReason({ contactId, totalPrice }: GiftPurchase): Promise<boolean> {
  if (getContacts().find(({ id }) => id === contactId)?.blocked) {
    toast.error(i18n.t('你已被角色拉黑，暂时不能送礼物哦'));
    return false;
  }
  return hasBalanceOrShowToast(totalPrice);
}

async function buyGifts(purchase: GiftPurchase): Promise<boolean> {
  const { contactId = '', items, giftParamsItems, clearCartOnSuccess = true } = purchase;
  const session = getSessionSignal();
  const trackResult = createPurchaseResultTracker(purchase);
  const canBuy = await canBuyOrShowReason(purchase);
  if (!canBuy || session.aborted) return false;
  purchase.onBeforeSend?.();

  const message = purchase.message.trim() || i18n.t('愿世间所有的美好都属于你~');
  const order = createPendingOrder({ contactId, message, gifts: giftParamsItems });
  // The toast about the result has the same id, so it replaces this toast.
  const progressToast = { id: order.key };
  toast.loading(i18n.t('购买中...'), progressToast);
  const boughtCart = watchCartDuringPayment();
  const outcome = await placeGiftOrder(order, items);
  boughtCart.stop();
  if (session.aborted) {
    // Do not show the result to the next user. The order stays stored, and its gifts are posted to
    // the chat after the next sign-in.
    toast.dismiss(progressToast.id);
    return outcome.kind === 'paid';
  }

  if (outcome.kind !== 'paid') {
    logger.error('购买礼物失败:', outcome.error);
    trackResult('consume_failed', { content: getFailureReason(outcome.error) });
    toast.error(i18n.t(getFailureText(outcome)), progressToast);
    reloadGiftsAndBalance();
    return false;
  }
  // The purchase has succeeded, so an error in one of these steps must not make it look like a
  // failure.
  runAllDespiteErrors(
    [
      () => queueGiftMessagesForChat(order, outcome.result),
      () => {
        if (clearCartOnSuccess) boughtCart.removeBoughtGifts();
      },
      () => void toast.success(i18n.t('❤️礼物已送出，可前往聊天页面查看~'), progressToast),
      () => trackResult('consume_success', {}, { id: outcome.result.orderId }),
      reloadGiftsAndBalance,
      () => purchase.onSuccess?.(),
    ],
    { module: 'giftShop', operation: 'finishPurchase' },
  );
  return true;
}

/**
 * Buys gifts, posts them to the chat with the role, and shows the result in a toast. Resolves to
 * true only if the payment is confirmed. Never rejects.
 */
export const sendGiftPurchase = async (purchase: GiftPurchase): Promise<boolean> =>
  (await giftPurchaseLock.run(() => buyGifts(purchase))) ?? false;
