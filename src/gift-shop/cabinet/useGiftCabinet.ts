import { useInfiniteQuery } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { queryKeys } from '@/core/query';
import { getContacts, giftCodeToNameAtom, useAtomValue } from '@/core/state';
import {
  fetchAndStoreGiftNamesForRole,
  getGiftCabinetList,
  type GiftCabinetPage,
} from '../catalogue/giftApi';
import type { GiftCabinetRecord } from '../catalogue/records';

const PAGE_SIZE = 20;

/**
 * Fetches the names of the gifts if some names are not stored on this device. Sends only one
 * request per visit, even if it fails.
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
    fetchAndStoreGiftNamesForRole(contactId).catch(() => undefined);
  }, [isNameMissing, contactId]);
}

/**
 * Fetches a page of the gifts that a role has received. Rejects if the role's chat is not known
 * yet, because an empty page would look as if the gifts were lost.
 */
async function fetchCabinetPage(contactId: string, loadMoreKey?: string): Promise<GiftCabinetPage> {
  const role = getContacts().find(({ id }) => id === contactId);
  if (role?.serverId && !role.cid) throw new Error('The chat of the role is unknown');
  return getGiftCabinetList({ contactId, limit: PAGE_SIZE, loadMoreKey });
}

/**
 * Loads the gifts that a role has received, page by page. With a `targetEntryId`, continues to load
 * pages until that entry is found.
 */
export function useGiftCabinet(contactId = '', targetEntryId?: string) {
  const {
    data,
    isLoading,
    isFetching,
    isError,
    isFetchNextPageError,
    hasNextPage,
    fetchNextPage,
    refetch,
  } = useInfiniteQuery({
    queryKey: [queryKeys.giftList, contactId, 'cabinet'],
    queryFn: ({ pageParam }) => fetchCabinetPage(contactId, pageParam),
    initialPageParam: undefined as string | undefined,
    getNextPageParam: ({ nextLoadMoreKey }) => nextLoadMoreKey || undefined,
    enabled: !!contactId,
    retry: false,
    // Load the gifts again on each visit, but never while the screen is open. Each gift can have a
    // voice message from the role, and new gifts would move the voice message that the user is
    // playing.
    gcTime: 0,
    refetchOnWindowFocus: false,
    refetchOnReconnect: false,
  });
  const records = data?.pages.flatMap((page) => page.records) ?? [];
  useFetchMissingGiftNames(records, contactId);

  const isTargetMissing = !!targetEntryId && !records.some(({ id }) => id === targetEntryId);
  // If a request fails, stop looking for the gift until the user presses "Load more".
  const continuesSearch = isTargetMissing && !isFetchNextPageError;
  const nextPageKey = data?.pages.at(-1)?.nextLoadMoreKey;
  // Load pages until the gift is found. This effect runs again after each page, because
  // `nextPageKey` changes.
  useEffect(() => {
    if (continuesSearch && nextPageKey) void fetchNextPage({ cancelRefetch: false });
  }, [continuesSearch, nextPageKey, fetchNextPage]);

  return { records, isLoading, isFetching, isError, hasNextPage, fetchNextPage, refetch };
}
