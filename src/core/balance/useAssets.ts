import { useQuery } from '@tanstack/react-query';
import { usePathname } from 'expo-router';
import { queryKeys } from '../query';
import { getAssets } from './assets';

/**
 * Returns the user's balance. All screens share one cached copy. Call `refetch` after a purchase.
 */
export function useAssets({ disableFetch = false }: { disableFetch?: boolean } = {}) {
  const isSignInScreen = usePathname() === '/setting/sign-in';
  const { data: assets, refetch } = useQuery({
    queryKey: [queryKeys.assets],
    queryFn: () => getAssets(),
    enabled: !disableFetch && !isSignInScreen,
  });
  return {
    assets,
    refetch,
    balance: assets?.asset.balance ?? 0,
    timedBalance: assets?.asset.timedBalance ?? 0,
    timedBalanceExpireAt: assets?.asset.timedBalanceExpireAt,
  };
}
