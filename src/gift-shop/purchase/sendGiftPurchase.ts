import { describeFailure, sensorTrack } from '@/core/analytics';
import { readFailure } from '@/core/api';
import { hasAtLeast } from '@/core/balance';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { getContacts, oneAtATime } from '@/core/state';
import { createId } from '@/platform/ids';
import { toast } from '@/platform/toast';
import { followGiftCart } from '../cart/followGiftCart';
import type { GiftCheckoutItem } from '../catalogue/records';
import { handOver } from './handOver';
import { nameOrder } from './notedOrders';
import { placeOrder } from './placeOrder';
import type { PaidGift } from './toGiftParamsItems';

export interface GiftPurchase {
  contactId?: string;
  contactName?: string;
  items: GiftCheckoutItem[];
  /** The same gifts as the chat will show them. */
  giftParamsItems: PaidGift[];
  message: string;
  /** In Pirra. */
  totalPrice: number;
  /** Nothing on this device speaks against the order, and it is about to go out. */
  onBeforeSend?: () => void;
  onSuccess?: () => void;
  clearCartOnSuccess?: boolean;
  trackPageName?: string;
}

/** Whoever leaves the shop while it pays must not pay again for what is still in the cart. */
export const giftPurchase = oneAtATime();

const UNCLEAR = '没有收到回应，请先查看余额，再决定是否重新购买';

const getRefusal = (failure: unknown): string =>
  readFailure(failure).message === 'WeeklyLimitReached'
    ? '该商品本周购买次数已达上限~'
    : '礼物赠送失败，请稍后再试';

const reload = (key: string) => void queryClient.invalidateQueries({ queryKey: [key] });

/** The order stands. Whatever fails from here on must not look as if it did not. */
function runAll(steps: (() => void)[]): void {
  for (const step of steps) {
    try {
      step();
    } catch (error) {
      logger.error('After a gift was bought:', error);
    }
  }
}

async function buy(purchase: GiftPurchase): Promise<boolean> {
  const { contactId = '', contactName = '', items, totalPrice, trackPageName } = purchase;
  const signal = getSessionSignal();
  const message = purchase.message.trim() || i18n.t('愿世间所有的美好都属于你~');

  if (getContacts().find(({ id }) => id === contactId)?.blocked) {
    toast.error(i18n.t('你已被角色拉黑，暂时不能送礼物哦'));
    return false;
  }
  // Noted now, because the screens forget both when they close.
  const { session_id } = sensorTrack;
  const report = (event: string, content: object, payment: object = {}) =>
    sensorTrack.track(event, {
      content_info: { ...content, type: 'gift' },
      ...(trackPageName && { event_info: { current_page_name: trackPageName } }),
      ...(contactId && { page_info: { id: contactId, title: contactName, type: 'ROLE' } }),
      payment_info: { ...payment, session_id },
    });

  if (!(await hasAtLeast(totalPrice)) || signal.aborted) return false;
  purchase.onBeforeSend?.();

  const progress = { id: createId() };
  toast.loading(i18n.t('购买中...'), progress);
  const boughtCart = followGiftCart();
  const noted = nameOrder({ contactId, message, gifts: purchase.giftParamsItems });
  const placed = await placeOrder(noted, items);
  boughtCart.stop();
  if (signal.aborted) {
    toast.dismiss(progress.id);
    return 'order' in placed;
  }
  if ('failure' in placed) {
    const { failure, mayBePaid } = placed;
    logger.error('购买礼物失败:', failure);
    report('consume_failed', { content: describeFailure(failure) });
    toast.error(i18n.t(mayBePaid ? UNCLEAR : getRefusal(failure)), progress);
    // Another device may have used up what a week allows.
    reload(queryKeys.giftList);
    reload(queryKeys.assets);
    return false;
  }

  runAll([
    () => handOver(noted, placed.order),
    () => {
      if (purchase.clearCartOnSuccess ?? true) boughtCart.takeOut();
    },
    () => void toast.success(i18n.t('❤️礼物已送出，可前往聊天页面查看~'), progress),
    () => report('consume_success', {}, { id: placed.order.orderId }),
    () => reload(queryKeys.giftList),
    () => reload(queryKeys.assets),
    () => purchase.onSuccess?.(),
  ]);
  return true;
}

/** Pays for gifts, once, and hands them over to the chat. Answers whether they were bought. */
export const sendGiftPurchase = async (purchase: GiftPurchase): Promise<boolean> =>
  (await giftPurchase.run(() => buy(purchase))) ?? false;
