import { mayServerHaveProcessedRequest } from '@/core/api';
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

/** How an order of call minutes has ended. `message` is the text for the user. */
type MinutesOrderOutcome =
  /**
   * `purchaseId` is the id of the bought package, for analytics. `areMinutesDelayed` is true if the
   * server has not added the minutes to the balance yet.
   */
  | { kind: 'paid'; purchaseId: string; areMinutesDelayed: boolean }
  /** The balance was too low, so no order was sent. */
  | { kind: 'unaffordable'; message: string }
  | { kind: 'failed'; message: string; error: unknown }
  /**
   * The user has signed out during the order. The order may have been paid, but the next user must
   * not see the result.
   */
  | { kind: 'cancelled' };

const getBoughtMinutes = (balance: AccountBalance | undefined): number =>
  balance?.callMinutesBalance ?? 0;

/**
 * Whether the server has carried out an order although its request has failed, for example because
 * the response was lost. Checks whether the balance has grown by the ordered minutes. A call may
 * have used some of them, so a smaller increase also counts if exactly the price was paid.
 */
function isPaidDespiteError(
  error: unknown,
  { callMinutes, price }: TrtcStoreProduct,
  before: AccountBalance | undefined,
  after: AccountBalance | undefined,
): boolean {
  if (!before || !after || !mayServerHaveProcessedRequest(error)) return false;
  const gainedMinutes = getBoughtMinutes(after) - getBoughtMinutes(before);
  const spentPirra = before.balance - after.balance;
  return gainedMinutes === callMinutes || (gainedMinutes > 0 && spentPirra === price);
}

function createFailedOutcome(error: unknown): MinutesOrderOutcome {
  logger.error('purchaseTrtcStoreProduct', error);
  const text = mayServerHaveProcessedRequest(error)
    ? '没有收到回应，请先查看余额，再决定是否重新购买'
    : '购买失败，请稍后重试';
  return { kind: 'failed', message: i18n.t(text), error };
}

/**
 * Buys call minutes. Sends the order only once, without a retry: the server accepts no idempotency
 * key for this order, so the user pays for each order that it receives. Never rejects.
 */
export async function orderAndPayForCallMinutes(
  product: TrtcStoreProduct,
): Promise<MinutesOrderOutcome> {
  const session = getSessionSignal();
  // The cached balance may be outdated, for example after a purchase on another device.
  const balanceBefore = await reloadBalance();
  // Stop if the user has signed out. Otherwise, the next user would pay for the order.
  if (session.aborted) return { kind: 'cancelled' };
  // If the balance is unknown, send the order, and let the server check the balance.
  if ((balanceBefore?.balance ?? Infinity) < product.price) {
    return { kind: 'unaffordable', message: i18n.t('pirra余额不足，请先充值pirra~') };
  }

  let purchaseId = product.id;
  let orderError: unknown;
  try {
    ({ id: purchaseId } = await purchaseTrtcStoreProduct(product.id));
  } catch (error) {
    orderError = error;
  }
  if (session.aborted) return { kind: 'cancelled' };
  const balanceAfter = await reloadBalance();
  if (session.aborted) return { kind: 'cancelled' };
  if (orderError && !isPaidDespiteError(orderError, product, balanceBefore, balanceAfter)) {
    return createFailedOutcome(orderError);
  }

  void queryClient.invalidateQueries(callMinutesPackagesQuery);
  const areMinutesDelayed =
    balanceAfter !== undefined && getBoughtMinutes(balanceAfter) <= getBoughtMinutes(balanceBefore);
  return { kind: 'paid', purchaseId, areMinutesDelayed };
}
