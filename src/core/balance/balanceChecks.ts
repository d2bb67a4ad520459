import { toast } from '@/platform/toast';
import {
  getShownErrorText,
  hasErrorCode,
  isRejectedByServer,
  waitWithTimeout,
  WITHOUT_ERROR_TOASTS,
} from '../api';
import { toRecord } from '../app/json';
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
 * Opens the sheet for buying Pirra, with a toast about the insufficient balance. Shows no toast if
 * the server's text about the given error was already shown.
 */
export function showInsufficientBalance(error?: unknown): void {
  if (!getShownErrorText(error)) {
    toast.error(i18n.t('Pirra余额不足'), { id: 'no-pirra-balance' });
  }
  store.set(chargePopupAtom, true);
  // Update the balance for the next attempt: the user may have got Pirra on another device.
  void fetchBalance();
}

/** Resolves to whether the balance is sufficient, and shows the user if it is not. */
async function checkSufficient(isSufficient: (balance: number) => boolean): Promise<boolean> {
  const signal = getSessionSignal();
  const cachedBalance = getCachedBalance();
  const needsFetch = cachedBalance === undefined || !isSufficient(cachedBalance);
  // With a timeout, so that a purchase does not go through long after the user pressed the button.
  if (needsFetch) await waitWithTimeout(fetchBalance());
  // The next user has not asked to pay for anything.
  if (signal.aborted) return false;
  // If the balance is still unknown, the server decides.
  if (isSufficient(getCachedBalance() ?? Infinity)) return true;
  showInsufficientBalance();
  return false;
}

/**
 * Resolves to whether the balance is above a minimum, for requests to the AI, whose price depends
 * on the response. Shows the user if it is not.
 */
export const checkBalance = (minBalance = 0): Promise<boolean> =>
  checkSufficient((balance) => balance > minBalance);

/**
 * Resolves to whether the balance covers a fixed price, such as that of a gift. Shows the user if
 * it does not.
 */
export const checkBalanceCovers = (price: number): Promise<boolean> =>
  checkSufficient((balance) => balance >= price);

const ERROR_CODE = 1200;
const ERROR_NAME = 'InsufficientBalance';

const isBalanceError = ({ code, message }: Record<string, unknown>) =>
  code === ERROR_CODE || message === ERROR_NAME;

/**
 * Searches a response and all nested errors, because servers wrap errors in others with other
 * codes.
 */
function containsBalanceError(value: unknown, parents: unknown[] = []): boolean {
  if (value === ERROR_NAME) return true;
  // A circular reference.
  if (parents.includes(value)) return false;
  const fields = toRecord(value);
  const { status, data } = toRecord(fields.response);
  return (
    status === 402 ||
    isBalanceError(fields) ||
    isBalanceError(toRecord(fields.cause)) ||
    [fields.error, fields.data, data].some((child) =>
      containsBalanceError(child, [...parents, value]),
    )
  );
}

/** Whether a request failed because the balance is insufficient. */
export const isInsufficientBalanceError = (error: unknown): boolean =>
  containsBalanceError(error) ||
  isRejectedByServer(error, [402]) ||
  hasErrorCode(error, ERROR_CODE, ERROR_NAME);
