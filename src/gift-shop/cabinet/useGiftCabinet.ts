import { useInfiniteQuery } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { queryKeys } from '@/core/query';
import { giftCodeToNameAtom, useAtomValue } from '@/core/state';
import { getGiftCabinetList, getGiftList } from '../catalogue/giftApi';

const PAGE_SIZE = 20;

/** The gifts that a role was given, as far as they have been asked for. */
export function useGiftCabinet(contactId = '', soughtEntryId?: string) {
  const query = useInfiniteQuery({
    queryKey: [queryKeys.giftList, contactId, 'cabinet'],
    queryFn: ({ pageParam }) =>
      getGiftCabinetList({ contactId, limit: PAGE_SIZE, loadMoreKey: pageParam }),
    initialPageParam: undefined as string | undefined,
    getNextPageParam: ({ nextLoadMoreKey }) => nextLoadMoreKey || undefined,
    enabled: !!contactId,
    retry: false,
    // It is read once for each visit: new pages would push a voice away that somebody hears.
    gcTime: 0,
    refetchOnWindowFocus: false,
    refetchOnReconnect: false,
  });
  const { data, isFetchNextPageError, fetchNextPage } = query;
  const records = data?.pages.flatMap((page) => page.records) ?? [];

  // After a failure the user decides whether the search goes on.
  const isSearching =
    !!soughtEntryId && !isFetchNextPageError && !records.some(({ id }) => id === soughtEntryId);
  const searchNext = isSearching ? data?.pages.at(-1)?.nextLoadMoreKey : undefined;
  useEffect(() => {
    if (searchNext) void fetchNextPage({ cancelRefetch: false });
  }, [searchNext, fetchNextPage]);

  const names = useAtomValue(giftCodeToNameAtom);
  const isNameless = records.some((record) => !record.giftName && !names[record.productCode]);
  const areNamesAskedFor = useRef(false);
  useEffect(() => {
    if (!isNameless || areNamesAskedFor.current) return;
    areNamesAskedFor.current = true;
    // The catalogue notes the names of all its gifts. Without them the cabinet stands as it is.
    getGiftList({ contactId }).catch(() => undefined);
  }, [isNameless, contactId]);

  return { ...query, records };
}
