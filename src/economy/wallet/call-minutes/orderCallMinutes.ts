import { mayHaveSucceeded, waitWithTimeout } from '@/core/api';
import type { AccountBalance } from '@/core/balance';
import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted, throwIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient } from '@/core/query';
import { reloadBalance } from '../reloadBalance';
import {
  callMinutesPackagesQuery,
  purchaseTrtcStoreProduct,
  type TrtcStoreProduct,
} from './storeProducts';

/**
 * The result of an order of call minutes. The wallet and the screen of a call both place orders,
 * and show `message` to the user.
 */
type MinutesOrderOutcome =
  /**
   * `purchaseId` is the id of the bought package, for analytics. `asset` is the balance after the
   * purchase, or undefined if it could not be fetched.
   */
  | { kind: 'paid'; purchaseId: string; asset?: AccountBalance }
  /** The balance was too low, so no order was sent. */
  | { kind: 'unaffordable'; message: string }
  /** `reason` is a text for analytics. */
  | { kind: 'failed'; message: string; error: unknown; reason: string }
  /**
   * The session has ended, so the next user must not see the result. The order may have been paid.
   */
  | { kind: 'cancelled' };

/**
 * Finds out whether an order was paid although its request failed. Compares the call minutes before
 * and after the order.
 */
function findPaymentStatus(
  error: unknown,
  { callMinutes }: TrtcStoreProduct,
  before?: AccountBalance,
  after?: AccountBalance,
): 'paid' | 'notPaid' | 'unclear' {
  if (!mayHaveSucceeded(error)) return 'notPaid';
  if (!before || !after) return 'unclear';
  const gainedMinutes = (after.callMinutesBalance ?? 0) - (before.callMinutesBalance ?? 0);
  // If the minutes have not arrived, the result is still unclear, because the server may carry out
  // the order later.
  return gainedMinutes === callMinutes ? 'paid' : 'unclear';
}

function getFailedOrderOutcome(error: unknown, isUnclear: boolean): MinutesOrderOutcome {
  logger.error('purchaseTrtcStoreProduct', error);
  const message = isUnclear
    ? '没有收到回应，请先查看余额，再决定是否重新购买'
    : '购买失败，请稍后重试';
  const reason = error instanceof Error ? error.message : i18n.t('购买失败');
  return { kind: 'failed', message: i18n.t(message), error, reason };
}

/**
 * Sends an order, without a retry, because the user pays for each order that the server receives.
 * Rejects only if the session ends, which aborts `signal`.
 */
async function sendCallMinutesOrder(
  product: TrtcStoreProduct,
  signal: AbortSignal,
): Promise<MinutesOrderOutcome> {
  // The cached balance may be outdated, for example after a purchase on another device.
  const before = await rejectIfAborted(signal, reloadBalance());
  // If the balance is unknown, send the order, and let the server check the balance.
  if ((before?.balance ?? Infinity) < product.price) {
    return { kind: 'unaffordable', message: i18n.t('pirra余额不足，请先充值pirra~') };
  }

  // If the order is paid but its response was lost, use the id of the ordered package.
  let purchaseId = product.id;
  try {
    const purchased = await purchaseTrtcStoreProduct(product.id);
    purchaseId = purchased?.id ?? product.id;
  } catch (error) {
    throwIfAborted(signal);
    const after = await rejectIfAborted(signal, reloadBalance());
    const payment = findPaymentStatus(error, product, before, after);
    if (payment !== 'paid') return getFailedOrderOutcome(error, payment === 'unclear');
  }
  throwIfAborted(signal);

  // The order is paid, so do not report errors from here on as a failed purchase.
  const [asset] = await Promise.all([
    reloadBalance(),
    waitWithTimeout(queryClient.invalidateQueries(callMinutesPackagesQuery)),
  ]);
  return { kind: 'paid', purchaseId, asset };
}

/** Buys call minutes. Never rejects. */
export async function orderCallMinutes(product: TrtcStoreProduct): Promise<MinutesOrderOutcome> {
  const signal = getSessionSignal();
  try {
    return await rejectIfAborted(signal, sendCallMinutesOrder(product, signal));
  } catch (error) {
    if (signal.aborted) return { kind: 'cancelled' };
    throw error;
  }
}
