import { toast } from '@/platform/toast';
import { getAlreadyShownErrorText, waitWithTimeout, WITHOUT_ERROR_TOASTS } from '../api';
import { getSessionSignal } from '../events';
import { i18n } from '../i18n';
import { queryClient, queryKeys } from '../query';
import { atomStore, chargePopupAtom } from '../state';
import { getAssets, type AssetsDetail } from './assets';

const queryKey = [queryKeys.assets];

/** Updates the cached balance. Never rejects: if the request fails, the cached balance stays. */
const refreshCachedBalance = (): Promise<void> =>
  queryClient.prefetchQuery({
    queryKey,
    queryFn: () => getAssets(WITHOUT_ERROR_TOASTS),
    staleTime: 0,
  });

const getCachedBalance = () => queryClient.getQueryData<AssetsDetail>(queryKey)?.asset.balance;

/** Shows a toast that the balance is too low, unless a toast has already explained `error`. */
export function showInsufficientBalance(error?: unknown): void {
  if (!getAlreadyShownErrorText(error)) {
    toast.error(i18n.t('Pirra余额不足'), { id: 'no-pirra-balance' });
  }
  atomStore.set(chargePopupAtom, true);
  // Fetch the balance again for the next purchase, because it may have changed on another device.
  void refreshCachedBalance();
}

/**
 * Resolves to whether the user has enough Pirra (the in-app currency) to pay `price`. If not, calls
 * `showInsufficientBalance`. Never rejects.
 *
 * Without a price, any balance above 0 is enough. This is for requests to the AI, whose price is
 * only known after the response.
 */
export async function hasBalanceOrShowToast(price?: number): Promise<boolean> {
  const signal = getSessionSignal();
  const isSufficient = (balance: number) => (price === undefined ? balance > 0 : balance >= price);
  const cachedBalance = getCachedBalance();
  const needsFetch = cachedBalance === undefined || !isSufficient(cachedBalance);
  // Stop waiting after a few seconds, so that a purchase never happens long after the user has
  // pressed the button.
  if (needsFetch) await waitWithTimeout(refreshCachedBalance());
  // If the user has signed out in the meantime, cancel the purchase.
  if (signal.aborted) return false;
  const balance = getCachedBalance();
  // If the balance is unknown, continue: the server rejects the purchase if the balance is
  // insufficient. An old balance that could not be refreshed still counts, because it has probably
  // not changed.
  if (balance === undefined || isSufficient(balance)) return true;
  showInsufficientBalance();
  return false;
}
