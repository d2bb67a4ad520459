import { mayHaveHappened, waitBriefly } from '@/core/api';
import type { AssetRecord } from '@/core/balance';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient } from '@/core/query';
import { reloadAssets } from '../reloadAssets';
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

/** Whether an order went through without a good answer; nothing while nobody can tell. */
function hasArrived(
  error: unknown,
  { callMinutes }: TrtcStoreProduct,
  before?: AssetRecord,
  after?: AssetRecord,
): boolean | undefined {
  if (!mayHaveHappened(error)) return false;
  if (!before || !after) return undefined;
  const gain = (after.callMinutesBalance ?? 0) - (before.callMinutesBalance ?? 0);
  // A server that has not answered yet may still carry it out.
  return gain === callMinutes || undefined;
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
  const signal = getSessionSignal();

  // What the screen shows may be older than a purchase on another device.
  const before = await reloadAssets();
  if (signal.aborted) return undefined;
  // Where nobody knows the balance, the server decides.
  if ((before?.balance ?? Infinity) < product.price) {
    return { isPaid: false, words: i18n.t('pirra余额不足，请先充值pirra~') };
  }

  let bought: TrtcStoreProduct | undefined;
  try {
    bought = await purchaseTrtcStoreProduct(product.id);
  } catch (error) {
    if (signal.aborted) return undefined;
    const after = await reloadAssets();
    if (signal.aborted) return undefined;
    const arrived = hasArrived(error, product, before, after);
    if (!arrived) return toUnpaid(error, arrived === undefined);
  }
  if (signal.aborted) return undefined;

  // The order stands. Whatever fails from here on must not look as if it did not.
  const [asset] = await Promise.all([
    reloadAssets(),
    waitBriefly(queryClient.invalidateQueries(storeProductsQuery)),
  ]);
  if (signal.aborted) return undefined;
  return { isPaid: true, purchaseId: bought?.id ?? product.id, asset };
}
