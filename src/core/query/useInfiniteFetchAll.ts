import { useInfiniteQuery, type QueryKey } from '@tanstack/react-query';
import { useEffect, useMemo } from 'react';

interface PageInfo {
  page: number;
  hasMore: boolean;
}

/** Older lists tell in the page itself where it stands, newer ones in its `pagination`. */
export type ListPage<Item> = { data: Item[] } & (
  (PageInfo & { pagination?: null }) | { pagination: PageInfo }
);

interface FetchAllOptions<Item, Params extends object> {
  enabled?: boolean;
  queryKey: QueryKey;
  fetcher: (params: Params & { page: number }) => Promise<ListPage<Item>>;
  baseParams?: Params;
  /** How long the list counts as new. */
  staleTime?: number;
}

/** The number of the page after this one, if there is one. A page that stands still has none. */
function getNextPage<Item>(answer: ListPage<Item>, asked: number): number | undefined {
  const { page, hasMore } = answer.pagination ?? (answer as PageInfo);
  return hasMore && page >= asked ? page + 1 : undefined;
}

/** A whole list of the server, which comes page after page without anybody scrolling. */
export function useInfiniteFetchAll<Item, Params extends object = object>({
  enabled = true,
  queryKey,
  fetcher,
  baseParams = {} as Params,
  staleTime,
}: FetchAllOptions<Item, Params>) {
  const { data, ...query } = useInfiniteQuery({
    queryKey,
    queryFn: ({ pageParam }) => fetcher({ ...baseParams, page: pageParam }),
    initialPageParam: 1,
    getNextPageParam: (last, _pages, asked) => getNextPage(last, asked),
    enabled,
    staleTime,
  });
  const { fetchNextPage, hasNextPage, isFetching, isFetchingNextPage, isFetchNextPageError } =
    query;

  useEffect(() => {
    // After a page that failed, the next try is the caller's.
    if (enabled && hasNextPage && !isFetching && !isFetchNextPageError) void fetchNextPage();
    // A quick page changes nothing but the data from one drawing to the next.
  }, [data, enabled, hasNextPage, isFetching, isFetchNextPageError, fetchNextPage]);

  const list = useMemo(() => data?.pages.flatMap((page) => page.data) ?? [], [data]);
  return {
    list,
    fetchNextPage,
    hasNextPage,
    isFetchingNextPage,
    isLoading: query.isLoading,
    isSuccess: query.isSuccess,
    isFetching,
    error: query.error,
    refetch: query.refetch,
  };
}
