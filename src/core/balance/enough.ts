import { toast } from '@/platform/toast';
import { getShownWords, isAnswer, isRefused, QUIETLY, waitBriefly } from '../api';
import { toFields } from '../app/json';
import { getSessionSignal } from '../events';
import { i18n } from '../i18n';
import { queryClient, queryKeys } from '../query';
import { chargePopupAtom, store } from '../state';
import { getAssets, type AssetsDetail } from './assets';

const queryKey = [queryKeys.assets];

const loadBalance = () =>
  queryClient.prefetchQuery({ queryKey, queryFn: () => getAssets(QUIETLY) });

const getKnownBalance = () => queryClient.getQueryData<AssetsDetail>(queryKey)?.asset.balance;

/** Says that the balance does not suffice, unless the server has said so of this failure. */
export function tellInsufficientBalance(failure?: unknown): void {
  if (!getShownWords(failure)) {
    toast.error(i18n.t('Pirra余额不足'), { id: 'no-pirra-balance' });
  }
  store.set(chargePopupAtom, true);
  // Pirra may have come from elsewhere. The next try is to know.
  void loadBalance();
}

async function isEnough(suffices: (balance: number) => boolean): Promise<boolean> {
  // Where nobody knows the balance, the server decides.
  const isTooLow = () => !suffices(getKnownBalance() ?? Infinity);
  const signal = getSessionSignal();
  // Pirra may have come from elsewhere. A purchase must not go through hours after its press.
  if (getKnownBalance() === undefined || isTooLow()) await waitBriefly(loadBalance());
  // It is somebody else's balance by now, who has not asked to pay.
  if (signal.aborted) return false;
  if (!isTooLow()) return true;
  tellInsufficientBalance();
  return false;
}

/** For messages, whose price depends on the answer. The user reads why it is false. */
export const hasMoreThan = (minimum = 0): Promise<boolean> =>
  isEnough((balance) => balance > minimum);

/** For what has a price, such as gifts and call minutes. The user reads why it is false. */
export const hasAtLeast = (price: number): Promise<boolean> =>
  isEnough((balance) => balance >= price);

const REASON = 'InsufficientBalance';

const namesReason = ({ code, message }: Record<string, unknown>) =>
  code === 1200 || message === REASON;

/** Servers wrap a reason in others, whose own codes say nothing of it. */
function holdsReason(value: unknown, above: unknown[] = []): boolean {
  if (value === REASON) return true;
  if (above.includes(value)) return false;
  const fields = toFields(value);
  const { status, data } = toFields(fields.response);
  return (
    status === 402 ||
    namesReason(fields) ||
    namesReason(toFields(fields.cause)) ||
    [fields.error, fields.data, data].some((inner) => holdsReason(inner, [...above, value]))
  );
}

/** Whether the server refused something because the balance does not suffice. */
export const isInsufficientBalanceError = (failure: unknown): boolean =>
  holdsReason(failure) || isRefused(failure, [402]) || isAnswer(failure, 1200, REASON);
