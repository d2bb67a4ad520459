import { useInfiniteQuery } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { queryKeys } from '@/core/query';
import { giftCodeToNameAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';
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
 * Fetches a page of the gifts that a role has received. Rejects if the id of the role's chat
 * (`cid`) is not known yet, because an empty page would look as if the gifts were lost.
 */
async function fetchCabinetPage(
  { id, serverId, cid }: Contact,
  loadMoreKey?: string,
): Promise<GiftCabinetPage> {
  if (serverId && !cid) throw new Error('The chat of the role is unknown');
  return getGiftCabinetList({ contactId: id, limit: PAGE_SIZE, loadMoreKey });
}

/**
 * Loads the gifts that a role has received, page by page. With a `targetEntryId`, continues to load
 * pages until that entry is found.
 */
export function useGiftCabinet(contact: Contact, targetEntryId?: string) {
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
    // The key contains the `cid`, so that the gifts load as soon as the `cid` is known.
    queryKey: [queryKeys.giftList, contact.id, 'cabinet', contact.cid],
    queryFn: ({ pageParam }) => fetchCabinetPage(contact, pageParam),
    initialPageParam: undefined as string | undefined,
    // If the server repeats a key, stop. Otherwise, the search below would never end.
    getNextPageParam: ({ nextLoadMoreKey }, _pages, _key, requestedKeys) =>
      nextLoadMoreKey && !requestedKeys.includes(nextLoadMoreKey) ? nextLoadMoreKey : undefined,
    retry: false,
    // Load the gifts again on each visit, but never while the screen is open. Each gift can have a
    // voice message from the role, and new gifts would move the voice message that the user is
    // playing.
    gcTime: 0,
    refetchOnWindowFocus: false,
    refetchOnReconnect: false,
  });
  const records = data?.pages.flatMap((page) => page.records) ?? [];
  useFetchMissingGiftNames(records, contact.id);

  const isTargetMissing = !!targetEntryId && !records.some(({ id }) => id === targetEntryId);
  // If a request fails, stop looking for the gift until the user presses "Load more".
  const canSearchNextPage = isTargetMissing && hasNextPage && !isFetching && !isFetchNextPageError;
  useEffect(() => {
    if (canSearchNextPage) void fetchNextPage({ cancelRefetch: false });
    // `data` changes with each page, and makes this effect run again.
  }, [canSearchNextPage, data, fetchNextPage]);

  return { records, isLoading, isFetching, isError, hasNextPage, fetchNextPage, refetch };
}
