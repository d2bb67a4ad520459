import { sensorTrack } from '@/core/analytics';
import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';
import { orderAndPayForCallMinutes } from './orderAndPayForCallMinutes';
import type { TrtcStoreProduct } from './storeProducts';

const VOICE_CALL_ANALYTICS_TYPE = 'voice_call';

export const getCallMinutesAnalyticsProperties = ({ callMinutes }: TrtcStoreProduct) => ({
  content_info: { type: VOICE_CALL_ANALYTICS_TYPE },
  payment_info: { content: String(callMinutes), type: VOICE_CALL_ANALYTICS_TYPE },
});

/**
 * Buys call minutes in the wallet. Shows the progress and the result. Never rejects. Call this only
 * through `usePurchaseConfirmation`, which prevents a second purchase at the same time.
 */
export async function buyCallMinutes(product: TrtcStoreProduct): Promise<void> {
  const { content_info, payment_info } = getCallMinutesAnalyticsProperties(product);
  sensorTrack.click('consume_click', { content_info, payment_info });
  const progressToast = { id: 'buy-call-minutes' };
  toast.loading(i18n.t('购买中...'), progressToast);

  const order = await orderAndPayForCallMinutes(product);
  switch (order.kind) {
    case 'cancelled':
      toast.dismiss(progressToast.id);
      return;
    case 'unaffordable':
      toast.error(order.message, progressToast);
      return;
    case 'failed': {
      const reason = order.error instanceof Error ? order.error.message : i18n.t('购买失败');
      sensorTrack.track('consume_failed', { payment_info, content_info: { content: reason } });
      toast.error(order.message, progressToast);
      return;
    }
    case 'paid': {
      sensorTrack.track('consume_success', { payment_info });
      if (order.areMinutesDelayed) {
        toast.error(i18n.t('购买成功，但时长到账延迟，请稍后刷新重试'), progressToast);
        return;
      }
      const values = { count: product.callMinutes };
      toast.success(i18n.t('购买成功，{{count}}分钟通话时长已到账~', values), progressToast);
    }
  }
}
