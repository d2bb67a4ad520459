import { useInfiniteQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { BillDirection, getBillsList } from '@/core/balance';
import { i18n } from '@/core/i18n';

export enum FilterType {
  Total = 'total',
  Income = 'income',
  Outcome = 'outcome',
}

const PAGE_SIZE = 20;

const BILL_DIRECTION_BY_FILTER: Record<FilterType, BillDirection | undefined> = {
  [FilterType.Total]: undefined,
  [FilterType.Income]: BillDirection.Income,
  [FilterType.Outcome]: BillDirection.Outcome,
};

/**
 * Loads the user's bills (the entries in the history of the balance) page by page. Each filter has
 * a list of its own.
 */
export function useBalanceHistory() {
  const [filter, setFilter] = useState(FilterType.Total);
  const { data, isLoading, isLoadingError, hasNextPage, fetchNextPage, refetch } = useInfiniteQuery(
    {
      queryKey: ['bills', filter],
      queryFn: ({ pageParam, signal }) =>
        getBillsList(
          {
            limit: PAGE_SIZE,
            loadMoreKey: pageParam,
            direction: BILL_DIRECTION_BY_FILTER[filter],
          },
          signal,
        ),
      initialPageParam: undefined as string | undefined,
      // Without a key, the server would return the first page again, so end the list there.
      getNextPageParam: ({ hasMore, loadMoreKey }) =>
        hasMore && loadMoreKey ? loadMoreKey : undefined,
      // Do not cache the list, so that each visit begins with only the newest bills.
      gcTime: 0,
      retry: false,
      refetchOnWindowFocus: false,
      refetchOnReconnect: false,
    },
  );

  async function loadMore(): Promise<void> {
    // If the user presses the button again, wait for the running request. By default, the library
    // would cancel that request and start again.
    const { isFetchNextPageError, error } = await fetchNextPage({ cancelRefetch: false });
    if (isFetchNextPageError) showErrorToast(error, i18n.t('加载账单失败'));
  }

  return {
    bills: data?.pages.flatMap(({ items }) => items) ?? [],
    isLoading,
    /**
     * Whether the first page failed to load. If only a later page fails, the loaded bills stay
     * visible.
     */
    hasFailed: isLoadingError,
    hasMore: hasNextPage,
    filter,
    loadMore: () => void loadMore(),
    retry: () => void refetch(),
    changeFilter(newFilter: FilterType): void {
      if (newFilter === filter) return;
      sensorTrack.click('bill_detail_click', { content_info: { content: newFilter } });
      setFilter(newFilter);
    },
  };
}
