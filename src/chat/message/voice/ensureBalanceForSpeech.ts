import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { getAssets, type AssetsDetail } from '@/core/balance';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { toast } from '@/platform/toast';

/**
 * An amount in Pirra, the app's currency. A cached balance up to this amount is fetched again. A
 * higher balance is sufficient even if it is outdated.
 */
const LOW_BALANCE = 2;

/**
 * Resolves to whether the user can pay for a voice message. If the balance is 0, shows a toast, but
 * offers no top-up, because most voice messages are generated automatically.
 */
export async function ensureBalanceForSpeech(): Promise<boolean> {
  const signal = getSessionSignal();
  const queryKey = [queryKeys.assets];
  const cachedBalance = queryClient.getQueryData<AssetsDetail>(queryKey)?.asset.balance ?? 0;
  if (cachedBalance > LOW_BALANCE) return true;

  const queryFn = () => getAssets(WITHOUT_ERROR_TOASTS);
  // If the balance cannot be fetched, continue anyway: the server refuses the order if the balance
  // is too low.
  const assets = await queryClient
    .fetchQuery({ queryKey, queryFn, staleTime: 0 })
    .catch(() => undefined);
  if (signal.aborted) return false;
  if (assets?.asset.balance !== 0) return true;
  toast.error(i18n.t('Pirra余额不足'), { id: 'no-pirra-balance' });
  return false;
}
