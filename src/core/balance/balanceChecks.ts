import { toast } from '@/platform/toast';
import { getShownErrorText, waitWithTimeout, WITHOUT_ERROR_TOASTS } from '../api';
import { getSessionSignal } from '../events';
import { i18n } from '../i18n';
import { queryClient, queryKeys } from '../query';
import { chargePopupAtom, store } from '../state';
import { getAssets, type AssetsDetail } from './assets';

const queryKey = [queryKeys.assets];

const fetchBalance = () =>
  queryClient.prefetchQuery({ queryKey, queryFn: () => getAssets(WITHOUT_ERROR_TOASTS) });

const getCachedBalance = () => queryClient.getQueryData<AssetsDetail>(queryKey)?.asset.balance;

/**
 * Opens the sheet for buying Pirra, the in-app currency. Also shows a toast about the insufficient
 * balance, unless the server's text about the given error was already shown.
 */
export function showInsufficientBalance(error?: unknown): void {
  if (!getShownErrorText(error)) {
    toast.error(i18n.t('Pirra余额不足'), { id: 'no-pirra-balance' });
  }
  store.set(chargePopupAtom, true);
  // Fetch the balance again for the next purchase, because the user may have bought Pirra (the
  // in-app currency) on another device.
  void fetchBalance();
}

/**
 * Resolves to whether the balance is sufficient. If it is not, opens the sheet for buying Pirra,
 * the in-app currency.
 */
async function ensureSufficientBalance(
  isSufficient: (balance: number) => boolean,
): Promise<boolean> {
  const signal = getSessionSignal();
  const cachedBalance = getCachedBalance();
  const needsFetch = cachedBalance === undefined || !isSufficient(cachedBalance);
  // Stop waiting after a few seconds, so that a purchase never happens long after the user has
  // pressed the button.
  if (needsFetch) await waitWithTimeout(fetchBalance());
  // If the user has signed out in the meantime, cancel the purchase.
  if (signal.aborted) return false;
  // If the balance is still unknown, continue. The server rejects the purchase if the balance is
  // insufficient.
  if (isSufficient(getCachedBalance() ?? Infinity)) return true;
  showInsufficientBalance();
  return false;
}

/**
 * Checks the balance before a request to the AI, whose price depends on the response. Resolves to
 * whether the balance is above the minimum. If it is not, opens the sheet for buying Pirra, the
 * in-app currency.
 */
export const checkBalance = (minBalance = 0): Promise<boolean> =>
  ensureSufficientBalance((balance) => balance > minBalance);

/**
 * Resolves to true if the balance covers a fixed price, such as the price of a gift. Otherwise,
 * opens the sheet for buying Pirra, the in-app currency.
 */
export const checkBalanceCovers = (price: number): Promise<boolean> =>
  ensureSufficientBalance((balance) => balance >= price);
