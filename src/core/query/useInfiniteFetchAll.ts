import { useInfiniteQuery, type QueryKey } from '@tanstack/react-query';
import { useEffect, useMemo } from 'react';

interface PageInfo {
  page: number;
  hasMore: boolean;
}

/**
 * A page of a list. Newer endpoints return `page` and `hasMore` in `pagination`, and older ones
 * return them next to `data`.
 */
export type PaginatedResponse<Item> = { data: Item[] } & (
  (PageInfo & { pagination?: null }) | { pagination: PageInfo }
);

interface FetchAllOptions<Item, Params extends object> {
  enabled?: boolean;
  /** The key of the list in the query cache. The hook adds `baseParams`. */
  queryKey: QueryKey;
  fetcher: (params: Params & { page: number }) => Promise<PaginatedResponse<Item>>;
  /** The parameters that `fetcher` receives for each page, in addition to `page`. */
  baseParams?: Params;
  staleTime?: number;
}

/** Returns the number of the next page, or undefined after the last one. */
function getNextPage<Item>(
  response: PaginatedResponse<Item>,
  requestedPage: number,
): number | undefined {
  const { page, hasMore } = response.pagination ? response.pagination : response;
  // Stop if the server returns an earlier page again. Continuing would cause an endless loop.
  return hasMore && page >= requestedPage ? page + 1 : undefined;
}

/**
 * Fetches a whole list from the server, page by page. Stops after an error. To continue, call
 * `fetchNextPage` or `refetch`.
 */
export function useInfiniteFetchAll<Item, Params extends object = object>({
  enabled = true,
  queryKey,
  fetcher,
  baseParams = {} as Params,
  staleTime,
}: FetchAllOptions<Item, Params>) {
  // Do not spread `query`. React Query re-renders the component when a field changes that the
  // component has read, and spreading reads all fields.
  const query = useInfiniteQuery({
    queryKey: [...queryKey, baseParams],
    queryFn: ({ pageParam }) => fetcher({ ...baseParams, page: pageParam }),
    initialPageParam: 1,
    getNextPageParam: (lastPage, _allPages, requestedPage) => getNextPage(lastPage, requestedPage),
    enabled,
    staleTime,
  });
  const { data, fetchNextPage, hasNextPage, isFetching, isFetchNextPageError } = query;

  useEffect(() => {
    // Do not repeat a failed request here, because this effect would repeat it endlessly.
    if (enabled && hasNextPage && !isFetching && !isFetchNextPageError) void fetchNextPage();
    // If a fetch begins and ends between two renders, only `data` changes. Without `data` as a
    // dependency, the next page would not be fetched.
  }, [data, enabled, hasNextPage, isFetching, isFetchNextPageError, fetchNextPage]);

  const list = useMemo(() => data?.pages.flatMap((page) => page.data) ?? [], [data]);
  return {
    list,
    fetchNextPage,
    hasNextPage,
    isFetchingNextPage: query.isFetchingNextPage,
    /** Whether the first page is being fetched. */
    isLoading: query.isLoading,
    /**
     * Whether the last request has succeeded. If so, and if `hasNextPage` is false, `list` is
     * complete.
     */
    isSuccess: query.isSuccess,
    isFetching,
    error: query.error,
    refetch: query.refetch,
  };
}
