import { sensorTrack } from '@/core/analytics';
import { getAvailableCallMinutes } from '@/core/balance';
import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';
import { orderCallMinutes } from './orderCallMinutes';
import type { TrtcStoreProduct } from './storeProducts';

const VOICE_CALL = 'voice_call';

export const toCallPayment = ({ callMinutes }: TrtcStoreProduct) => ({
  content_info: { type: VOICE_CALL },
  payment_info: { content: String(callMinutes), type: VOICE_CALL },
});

/** Pays for call minutes in the wallet, and tells the user what came of it. */
export async function buyCallMinutes(product: TrtcStoreProduct): Promise<void> {
  const { content_info, payment_info } = toCallPayment(product);
  sensorTrack.click('consume_click', { content_info, payment_info });
  const progress = { id: 'buy-call-minutes' };
  toast.loading(i18n.t('购买中...'), progress);

  const order = await orderCallMinutes(product);
  if (!order) {
    toast.dismiss(progress.id);
  } else if (!order.isPaid) {
    const content = order.failure?.reason;
    if (content) sensorTrack.track('consume_failed', { payment_info, content_info: { content } });
    toast.error(order.words, progress);
  } else {
    sensorTrack.track('consume_success', { payment_info });
    // On a slow line nobody knows the minutes yet, but the server has said that they are bought.
    if (order.asset && getAvailableCallMinutes(order.asset) <= 0) {
      toast.error(i18n.t('购买成功，但时长到账延迟，请稍后刷新重试'), progress);
    } else {
      const values = { count: product.callMinutes };
      toast.success(i18n.t('购买成功，{{count}}分钟通话时长已到账~', values), progress);
    }
  }
}
