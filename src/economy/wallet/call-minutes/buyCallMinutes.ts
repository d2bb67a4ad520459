import { sensorTrack } from '@/core/analytics';
import { waitBriefly } from '@/core/api';
import { getAvailableCallMinutes, type AssetRecord } from '@/core/balance';
import { logger } from '@/core/diagnostics';
import { getSessionGeneration } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient } from '@/core/query';
import { toast } from '@/platform/toast';
import { mayHaveHappened } from '../mayHaveHappened';
import { getKnownAssets, reloadAssets } from '../reloadAssets';
import {
  purchaseTrtcStoreProduct,
  storeProductsQuery,
  type TrtcStoreProduct,
} from './storeProducts';

const VOICE_CALL = 'voice_call';

export const toCallPayment = ({ callMinutes }: TrtcStoreProduct) => ({
  content_info: { type: VOICE_CALL },
  payment_info: { content: String(callMinutes), type: VOICE_CALL },
});

/** Whether an order went through of which the answer was lost; nothing while nobody can tell. */
async function hasArrived(before: AssetRecord | undefined, { callMinutes }: TrtcStoreProduct) {
  const after = await reloadAssets();
  if (!before || !after) return undefined;
  const gain = (after.callMinutesBalance ?? 0) - (before.callMinutesBalance ?? 0);
  return gain === callMinutes || (gain === 0 ? false : undefined);
}

function reportFailure(product: TrtcStoreProduct, error: unknown): void {
  logger.error('purchaseTrtcStoreProduct', error);
  const { payment_info } = toCallPayment(product);
  const content = error instanceof Error ? error.message : i18n.t('购买失败');
  sensorTrack.track('consume_failed', { payment_info, content_info: { content } });
}

/** What the user reads in the end. */
interface Outcome {
  isGood?: boolean;
  text: string;
}

/** Nothing once the session has ended. */
async function order(product: TrtcStoreProduct): Promise<Outcome | undefined> {
  const session = getSessionGeneration();
  const hasSessionEnded = () => session !== getSessionGeneration();

  const before = getKnownAssets() ?? (await reloadAssets());
  if (hasSessionEnded()) return undefined;
  // Where nobody knows the balance, the server decides.
  if ((before?.balance ?? Infinity) < product.price) {
    return { text: i18n.t('pirra余额不足，请先充值pirra~') };
  }

  try {
    await purchaseTrtcStoreProduct(product.id);
  } catch (error) {
    if (hasSessionEnded()) return undefined;
    const arrived = mayHaveHappened(error) && (await hasArrived(before, product));
    if (hasSessionEnded()) return undefined;
    if (!arrived) {
      reportFailure(product, error);
      const isUnclear = arrived === undefined;
      return {
        text: i18n.t(
          isUnclear ? '没有收到回应，请先查看余额，再决定是否重新购买' : '购买失败，请稍后重试',
        ),
      };
    }
  }
  if (hasSessionEnded()) return undefined;

  // The order stands. Whatever fails from here on must not look as if it did not.
  const [asset] = await Promise.all([
    reloadAssets(),
    waitBriefly(queryClient.invalidateQueries(storeProductsQuery)),
  ]);
  if (hasSessionEnded()) return undefined;
  sensorTrack.track('consume_success', { payment_info: toCallPayment(product).payment_info });
  if (getAvailableCallMinutes(asset) <= 0) {
    return { text: i18n.t('购买成功，但时长到账延迟，请稍后刷新重试') };
  }
  const values = { count: product.callMinutes };
  return { isGood: true, text: i18n.t('购买成功，{{count}}分钟通话时长已到账~', values) };
}

/** Pays for call minutes, once for each call of this function, and tells the user what came of it. */
export async function buyCallMinutes(product: TrtcStoreProduct): Promise<void> {
  sensorTrack.click('consume_click', toCallPayment(product));
  const progress = { id: 'buy-call-minutes' };
  toast.loading(i18n.t('购买中...'), progress);
  const outcome = await order(product);
  if (!outcome) toast.dismiss(progress.id);
  else if (outcome.isGood) toast.success(outcome.text, progress);
  else toast.error(outcome.text, progress);
}
