import { useInfiniteQuery } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { queryKeys } from '@/core/query';
import { giftCodeToNameAtom, useAtomValue } from '@/core/state';
import { getGiftCabinetList, refreshGiftNames } from '../catalogue/giftApi';
import type { GiftCabinetRecord } from '../catalogue/records';

const PAGE_SIZE = 20;

/**
 * Fetches the names of the gifts in the cabinet if some names are not stored on the device yet.
 * Sends only one request per visit. If it fails, these names stay empty.
 */
function useFetchMissingGiftNames(records: GiftCabinetRecord[], contactId: string): void {
  const storedNames = useAtomValue(giftCodeToNameAtom);
  const isNameMissing = records.some(
    ({ giftName, productCode }) => !giftName && !storedNames[productCode],
  );
  const areNamesRequested = useRef(false);
  useEffect(() => {
    if (!isNameMissing || areNamesRequested.current) return;
    areNamesRequested.current = true;
    refreshGiftNames(contactId).catch(() => undefined);
  }, [isNameMissing, contactId]);
}

/**
 * Loads the gifts that a role has received, page by page. With a `targetEntryId`, continues to load
 * pages until that entry is found.
 */
export function useGiftCabinet(contactId = '', targetEntryId?: string) {
  const query = useInfiniteQuery({
    queryKey: [queryKeys.giftList, contactId, 'cabinet'],
    queryFn: ({ pageParam }) =>
      getGiftCabinetList({ contactId, limit: PAGE_SIZE, loadMoreKey: pageParam }),
    initialPageParam: undefined as string | undefined,
    getNextPageParam: ({ nextLoadMoreKey }) => nextLoadMoreKey || undefined,
    enabled: !!contactId,
    retry: false,
    // Fetch the list only once per visit. New entries would move a recording on the screen while
    // the user listens to it.
    gcTime: 0,
    refetchOnWindowFocus: false,
    refetchOnReconnect: false,
  });
  const { data, isFetchNextPageError, fetchNextPage } = query;
  const records = data?.pages.flatMap((page) => page.records) ?? [];
  useFetchMissingGiftNames(records, contactId);

  const isTargetMissing = !!targetEntryId && !records.some(({ id }) => id === targetEntryId);
  // If a request fails, stop looking for the gift until the user presses "Load more".
  const isSearching = isTargetMissing && !isFetchNextPageError;
  const nextSearchKey = isSearching ? data?.pages.at(-1)?.nextLoadMoreKey : undefined;
  useEffect(() => {
    if (nextSearchKey) void fetchNextPage({ cancelRefetch: false });
  }, [nextSearchKey, fetchNextPage]);

  return { ...query, records };
}
