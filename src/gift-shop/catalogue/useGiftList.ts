import { useQuery } from '@tanstack/react-query';
import { queryKeys } from '@/core/query';
import { getGiftList } from './giftApi';

/**
 * Fetches the gifts that a role can get. Each screen fetches them again, because prices and limits
 * change.
 */
export function useGiftList(contactId?: string) {
  const { data = [], ...query } = useQuery({
    queryKey: [queryKeys.giftList, contactId, 'v2'],
    queryFn: () => getGiftList({ contactId: contactId ?? '' }),
    staleTime: 0,
    refetchOnMount: 'always',
    // The API client also repeats requests, so more retries would delay the error.
    retry: 1,
  });
  return { ...query, gifts: data };
}
