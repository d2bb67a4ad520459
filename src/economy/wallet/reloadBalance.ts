import { waitWithTimeout, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { getAssets, type AccountBalance } from '@/core/balance';
import { queryClient, queryKeys } from '@/core/query';

const queryKey = [queryKeys.assets];

/**
 * Fetches the user's balance and updates it on all screens. Never rejects. Resolves to undefined
 * after an error or a timeout.
 */
export async function reloadBalance(): Promise<AccountBalance | undefined> {
  // Cancel a request that is already in flight, because it may return the balance from before the
  // last payment.
  await queryClient.cancelQueries({ queryKey });
  const request = queryClient.fetchQuery({
    queryKey,
    queryFn: () => getAssets(WITHOUT_ERROR_TOASTS),
  });
  const asset = request.then(
    (detail) => detail.asset,
    () => undefined,
  );
  return waitWithTimeout(asset);
}
