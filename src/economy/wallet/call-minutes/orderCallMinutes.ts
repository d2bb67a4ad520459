import { waitBriefly } from '@/core/api';
import type { AssetRecord } from '@/core/balance';
import { logger } from '@/core/diagnostics';
import { getSessionGeneration } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient } from '@/core/query';
import { mayHaveHappened } from '../mayHaveHappened';
import { getKnownAssets, reloadAssets } from '../reloadAssets';
import {
  purchaseTrtcStoreProduct,
  storeProductsQuery,
  type TrtcStoreProduct,
} from './storeProducts';

interface PaidOrder {
  isPaid: true;
  purchaseId: string;
  /** What the user owns now, if that can be had. */
  asset?: AssetRecord;
}

interface UnpaidOrder {
  isPaid: false;
  /** What the user is to read. */
  words: string;
  /** Absent where the balance did not suffice, so that nothing was sent. */
  failure?: { error: unknown; reason: string };
}

/** Whether an order went through of which the answer was lost; nothing while nobody can tell. */
async function hasArrived(before: AssetRecord | undefined, { callMinutes }: TrtcStoreProduct) {
  const after = await reloadAssets();
  if (!before || !after) return undefined;
  const gain = (after.callMinutesBalance ?? 0) - (before.callMinutesBalance ?? 0);
  return gain === callMinutes || (gain === 0 ? false : undefined);
}

function toUnpaid(error: unknown, isUnclear: boolean): UnpaidOrder {
  logger.error('purchaseTrtcStoreProduct', error);
  const words = isUnclear
    ? '没有收到回应，请先查看余额，再决定是否重新购买'
    : '购买失败，请稍后重试';
  const reason = error instanceof Error ? error.message : i18n.t('购买失败');
  return { isPaid: false, words: i18n.t(words), failure: { error, reason } };
}

/**
 * Pays for call minutes, once for each call of this function, and finds out what came of it.
 * Nothing once the session has ended.
 */
export async function orderCallMinutes(
  product: TrtcStoreProduct,
): Promise<PaidOrder | UnpaidOrder | undefined> {
  const session = getSessionGeneration();
  const hasSessionEnded = () => session !== getSessionGeneration();

  const before = getKnownAssets() ?? (await reloadAssets());
  if (hasSessionEnded()) return undefined;
  // Where nobody knows the balance, the server decides.
  if ((before?.balance ?? Infinity) < product.price) {
    return { isPaid: false, words: i18n.t('pirra余额不足，请先充值pirra~') };
  }

  let bought: TrtcStoreProduct | undefined;
  try {
    bought = await purchaseTrtcStoreProduct(product.id);
  } catch (error) {
    if (hasSessionEnded()) return undefined;
    const arrived = mayHaveHappened(error) && (await hasArrived(before, product));
    if (hasSessionEnded()) return undefined;
    if (!arrived) return toUnpaid(error, arrived === undefined);
  }
  if (hasSessionEnded()) return undefined;

  // The order stands. Whatever fails from here on must not look as if it did not.
  const [asset] = await Promise.all([
    reloadAssets(),
    waitBriefly(queryClient.invalidateQueries(storeProductsQuery)),
  ]);
  if (hasSessionEnded()) return undefined;
  return { isPaid: true, purchaseId: bought?.id ?? product.id, asset };
}
