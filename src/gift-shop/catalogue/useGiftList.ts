import { useQuery } from '@tanstack/react-query';
import { queryKeys } from '@/core/query';
import { getGiftList } from './giftApi';

/** What can be given to a role. Prices and allowances change, so each screen asks again. */
export function useGiftList(contactId?: string) {
  const { data = [], ...query } = useQuery({
    queryKey: [queryKeys.giftList, contactId, 'v2'],
    queryFn: () => getGiftList({ contactId: contactId ?? '' }),
    staleTime: 0,
    refetchOnMount: 'always',
    // The request is repeated by itself; more tries would hold back the news of a failure.
    retry: 1,
  });
  return { ...query, gifts: data };
}
