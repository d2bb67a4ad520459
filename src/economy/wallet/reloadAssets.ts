import { QUIETLY, waitBriefly } from '@/core/api';
import { getAssets, type AssetRecord } from '@/core/balance';
import { queryClient, queryKeys } from '@/core/query';

const queryKey = [queryKeys.assets];

/** Reads what the user owns, for all screens. Nothing when it cannot be had now. */
export async function reloadAssets(): Promise<AssetRecord | undefined> {
  // A reading that is under way may show the state before the last payment.
  await queryClient.cancelQueries({ queryKey });
  const reading = queryClient.fetchQuery({ queryKey, queryFn: () => getAssets(QUIETLY) });
  return waitBriefly(
    reading.then(
      ({ asset }) => asset,
      () => undefined,
    ),
  );
}
