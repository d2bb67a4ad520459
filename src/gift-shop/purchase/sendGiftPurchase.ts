import { getFailureReason, sensorTrack } from '@/core/analytics';
import { getServerError } from '@/core/api';
import { ensureAffordableOrShowTopUp } from '@/core/balance';
import { logger } from '@/core/diagnostics';
import { runAllDespiteErrors } from '@/core/diagnostics/runAllDespiteErrors';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { createTaskLock, getContacts } from '@/core/state';
import { createId } from '@/platform/ids';
import { toast } from '@/platform/toast';
import { watchCartDuringPayment } from '../cart/watchCartDuringPayment';
import type { GiftCheckoutItem, GiftCheckoutResult } from '../catalogue/records';
import { queueGiftMessagesForChat } from './queueGiftMessagesForChat';
import { createPendingOrder, type PendingGiftOrder } from './pendingOrders';
import { placeGiftOrder, type GiftOrderOutcome } from './placeGiftOrder';
import type { OrderedGift } from './splitIntoSingleGifts';

export interface GiftPurchase {
  contactId?: string;
  contactName?: string;
  /**
   * The gifts to buy, in the format of the server. `toCheckoutGifts` creates this list together
   * with `giftParamsItems`, so that both contain the same gifts.
   */
  items: GiftCheckoutItem[];
  /** The same gifts in the format of the chat. */
  giftParamsItems: OrderedGift[];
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

const UNCONFIRMED_PURCHASE_TEXT = '没有收到回应，请先查看余额，再决定是否重新购买';

const getFailureText = (error: unknown): string =>
  getServerError(error).message === 'WeeklyLimitReached'
    ? '该商品本周购买次数已达上限~'
    : '礼物赠送失败，请稍后再试';

const reloadQuery = (key: string) => void queryClient.invalidateQueries({ queryKey: [key] });

type EventReporter = (event: string, content: object, payment?: object) => void;

function createPurchaseEventReporter({
  contactId,
  contactName = '',
  trackPageName,
}: GiftPurchase): EventReporter {
  // Read the analytics session id now. The screen clears the id when it closes, which may happen
  // before the events are sent.
  const { session_id } = sensorTrack;
  return (event, content, payment = {}) =>
    sensorTrack.track(event, {
      content_info: { ...content, type: 'gift' },
      event_info: trackPageName ? { current_page_name: trackPageName } : undefined,
      page_info: contactId ? { id: contactId, title: contactName, type: 'ROLE' } : undefined,
      payment_info: { ...payment, session_id },
    });
}

/** Returns whether the user can buy the gifts. If not, shows the reason in a toast. */
async function canBuyOrShowReason({ contactId, totalPrice }: GiftPurchase): Promise<boolean> {
  if (getContacts().find(({ id }) => id === contactId)?.blocked) {
    toast.error(i18n.t('你已被角色拉黑，暂时不能送礼物哦'));
    return false;
  }
  return ensureAffordableOrShowTopUp(totalPrice);
}

/** An order that was sent to the server, and what the app needs to show and report its result. */
interface SentOrder {
  pendingOrder: PendingGiftOrder;
  boughtCart: ReturnType<typeof watchCartDuringPayment>;
  /**
   * The id of the toast about the progress. The toast about the result has the same id, so it
   * replaces the first toast.
   */
  progressToast: { id: string };
  report: EventReporter;
}

function finishPaidPurchase(
  { clearCartOnSuccess = true, onSuccess }: GiftPurchase,
  { pendingOrder, boughtCart, progressToast, report }: SentOrder,
  result: GiftCheckoutResult,
): void {
  // The purchase has succeeded, so an error in one of these steps must not make it look like a
  // failure.
  runAllDespiteErrors(
    [
      () => queueGiftMessagesForChat(pendingOrder, result),
      () => {
        if (clearCartOnSuccess) boughtCart.removeBoughtGifts();
      },
      () => void toast.success(i18n.t('❤️礼物已送出，可前往聊天页面查看~'), progressToast),
      () => report('consume_success', {}, { id: result.orderId }),
      () => reloadQuery(queryKeys.giftList),
      () => reloadQuery(queryKeys.assets),
      () => onSuccess?.(),
    ],
    { module: 'giftShop', operation: 'finishPurchase' },
  );
}

function finishFailedPurchase(
  { kind, error }: Exclude<GiftOrderOutcome, { kind: 'paid' }>,
  { progressToast, report }: SentOrder,
): void {
  logger.error('购买礼物失败:', error);
  report('consume_failed', { content: getFailureReason(error) });
  const text = kind === 'unclear' ? UNCONFIRMED_PURCHASE_TEXT : getFailureText(error);
  toast.error(i18n.t(text), progressToast);
  // The user may have reached the weekly limit on another device, so fetch the remaining quantities
  // again.
  reloadQuery(queryKeys.giftList);
  reloadQuery(queryKeys.assets);
}

async function buyGifts(purchase: GiftPurchase): Promise<boolean> {
  const { contactId = '', items, giftParamsItems: gifts } = purchase;
  const signal = getSessionSignal();
  const report = createPurchaseEventReporter(purchase);
  const canBuy = await canBuyOrShowReason(purchase);
  if (!canBuy || signal.aborted) return false;
  purchase.onBeforeSend?.();

  const message = purchase.message.trim() || i18n.t('愿世间所有的美好都属于你~');
  const pendingOrder = createPendingOrder({ contactId, message, gifts });
  const progressToast = { id: createId() };
  toast.loading(i18n.t('购买中...'), progressToast);
  const boughtCart = watchCartDuringPayment();
  // `placeGiftOrder` never rejects, so the progress toast is always replaced or dismissed below.
  const outcome = await placeGiftOrder(pendingOrder, items).finally(boughtCart.stop);
  const isPaid = outcome.kind === 'paid';
  if (signal.aborted) {
    // The session has ended, so do not show the result. The order stays stored, and its gifts are
    // posted to the chat after the next sign-in.
    toast.dismiss(progressToast.id);
    return isPaid;
  }

  const order: SentOrder = { pendingOrder, boughtCart, progressToast, report };
  if (isPaid) finishPaidPurchase(purchase, order, outcome.result);
  else finishFailedPurchase(outcome, order);
  return isPaid;
}

/**
 * Buys gifts, posts them to the chat with the role, and shows the result in a toast. Never rejects.
 * Resolves to true if the gifts have been paid for. Resolves to false if the purchase was refused
 * or has failed, if its result is still unclear, or if another purchase is in progress.
 */
export const sendGiftPurchase = async (purchase: GiftPurchase): Promise<boolean> =>
  (await giftPurchaseLock.run(() => buyGifts(purchase))) ?? false;
