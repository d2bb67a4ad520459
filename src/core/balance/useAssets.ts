import { useQuery } from '@tanstack/react-query';
import { usePathname } from 'expo-router';
import { queryKeys } from '../query';
import { getAssets } from './assets';

/** The user's balance, one copy for all screens. Ask for it again after spending. */
export function useAssets({ disableFetch = false }: { disableFetch?: boolean } = {}) {
  const isSignedOut = usePathname() === '/setting/sign-in';
  const { data: assets, refetch } = useQuery({
    queryKey: [queryKeys.assets],
    queryFn: () => getAssets(),
    enabled: !disableFetch && !isSignedOut,
  });
  return {
    assets,
    refetch,
    balance: assets?.asset.balance ?? 0,
    timedBalance: assets?.asset.timedBalance ?? 0,
    timedBalanceExpireAt: assets?.asset.timedBalanceExpireAt,
  };
}
