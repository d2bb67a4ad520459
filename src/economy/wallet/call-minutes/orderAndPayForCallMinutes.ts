import { mayServerHaveProcessedRequest, waitWithTimeout } from '@/core/api';
import type { AccountBalance } from '@/core/balance';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient } from '@/core/query';
import { reloadBalance } from '../reloadBalance';
import {
  callMinutesPackagesQuery,
  purchaseTrtcStoreProduct,
  type TrtcStoreProduct,
} from './storeProducts';

/** How an order of call minutes has ended. `message` is shown to the user. */
type MinutesOrderOutcome =
  /**
   * `purchaseId` is the id of the bought package, for analytics. `areMinutesDelayed` is true if the
   * server has not added the minutes to the balance yet.
   */
  | { kind: 'paid'; purchaseId: string; areMinutesDelayed: boolean }
  /** The balance was too low, so no order was sent. */
  | { kind: 'unaffordable'; message: string }
  /** `message` is for the user. `reason` describes the error for analytics. */
  | { kind: 'failed'; message: string; error: unknown; reason: string }
  /**
   * The user has signed out during the order. The order may have been paid, but the next user must
   * not see the result.
   */
  | { kind: 'cancelled' };

const CANCELLED: MinutesOrderOutcome = { kind: 'cancelled' };

const getBoughtMinutes = (balance: AccountBalance | undefined): number =>
  balance?.callMinutesBalance ?? 0;

function createFailedOutcome(error: unknown, text: string): MinutesOrderOutcome {
  logger.error('purchaseTrtcStoreProduct', error);
  const reason = error instanceof Error ? error.message : i18n.t('购买失败');
  return { kind: 'failed', message: i18n.t(text), error, reason };
}

/**
 * Updates the balance and the packages on sale after a payment. Resolves to "paid" even if the new
 * balance cannot be fetched.
 */
async function finishPaidOrder(
  purchaseId: string,
  balanceBefore: AccountBalance | undefined,
  signal: AbortSignal,
): Promise<MinutesOrderOutcome> {
  if (signal.aborted) return CANCELLED;
  const [balanceAfter] = await Promise.all([
    reloadBalance(),
    waitWithTimeout(queryClient.invalidateQueries(callMinutesPackagesQuery)),
  ]);
  if (signal.aborted) return CANCELLED;
  const areMinutesDelayed =
    balanceAfter !== undefined && getBoughtMinutes(balanceAfter) <= getBoughtMinutes(balanceBefore);
  return { kind: 'paid', purchaseId, areMinutesDelayed };
}

/**
 * Finds out whether the server has carried out an order whose request failed with `error`, for
 * example because the response was lost. Compares the user's call minutes before and after the
 * order.
 */
async function checkPaymentAfterFailure(
  error: unknown,
  product: TrtcStoreProduct,
  balanceBefore: AccountBalance | undefined,
  signal: AbortSignal,
): Promise<MinutesOrderOutcome> {
  if (signal.aborted) return CANCELLED;
  const balanceAfter = await reloadBalance();
  if (signal.aborted) return CANCELLED;
  if (!mayServerHaveProcessedRequest(error)) {
    return createFailedOutcome(error, '购买失败，请稍后重试');
  }
  // Only a gain of exactly the ordered minutes proves the purchase. Otherwise, the server may still
  // carry out the order, or another device may have used or bought minutes.
  const gainedMinutes = getBoughtMinutes(balanceAfter) - getBoughtMinutes(balanceBefore);
  const isPaid = balanceBefore && balanceAfter && gainedMinutes === product.callMinutes;
  if (!isPaid) {
    return createFailedOutcome(error, '没有收到回应，请先查看余额，再决定是否重新购买');
  }
  // Normally, the response contains the id of the bought product. The response was lost, so use the
  // id of the ordered product, which is only needed for analytics.
  return finishPaidOrder(product.id, balanceBefore, signal);
}

/**
 * Buys call minutes. Sends the order only once, without a retry: the server accepts no idempotency
 * key for this order, so the user pays for each order that it receives. Never rejects.
 */
export async function orderAndPayForCallMinutes(
  product: TrtcStoreProduct,
): Promise<MinutesOrderOutcome> {
  const signal = getSessionSignal();
  // The cached balance may be outdated, for example after a purchase on another device.
  const balanceBefore = await reloadBalance();
  // Stop if the user has signed out. Otherwise, the next user would pay for the order.
  if (signal.aborted) return CANCELLED;
  // If the balance is unknown, send the order, and let the server check the balance.
  if ((balanceBefore?.balance ?? Infinity) < product.price) {
    return { kind: 'unaffordable', message: i18n.t('pirra余额不足，请先充值pirra~') };
  }

  let purchase: TrtcStoreProduct | undefined;
  try {
    purchase = await purchaseTrtcStoreProduct(product.id);
  } catch (error) {
    return checkPaymentAfterFailure(error, product, balanceBefore, signal);
  }
  return finishPaidOrder(purchase?.id ?? product.id, balanceBefore, signal);
}
