import { useQuery } from '@tanstack/react-query';
import { queryKeys } from '@/core/query';
import { getGiftList } from './giftApi';

/**
 * Fetches the gifts that the user can buy for a role. Each screen fetches them again, because
 * prices and limits change.
 */
export function useGiftList(contactId?: string) {
  const { data = [], ...query } = useQuery({
    queryKey: [queryKeys.giftList, contactId, 'v2'],
    queryFn: () => getGiftList({ contactId: contactId ?? '' }),
    staleTime: 0,
    refetchOnMount: 'always',
    // Retry only once, because the API client also repeats failed requests. More retries would
    // delay the error message.
    retry: 1,
  });
  return { ...query, gifts: data };
}
