import { useInfiniteQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { queryKeys } from '@/core/query';
import { giftCodeToNameAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';
import { getGiftList } from '../catalogue/giftApi';
import type { GiftCabinetRecord } from '../catalogue/records';
import { getGiftCabinetList, type GiftCabinetPage } from './receivedGifts';

const PAGE_SIZE = 20;

/** Fetches the names of all gifts if the names of some gifts are not stored on this device. */
function useFetchMissingGiftNames(records: GiftCabinetRecord[], contactId: string): void {
  const storedNames = useAtomValue(giftCodeToNameAtom);
  const isNameMissing = records.some(
    ({ giftName, productCode }) => !giftName && !storedNames[productCode],
  );
  useEffect(() => {
    // `getGiftList` stores the names.
    if (isNameMissing) getGiftList({ contactId }).catch(() => undefined);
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
    isLoadingError,
    isFetching,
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

  // Search the next page for the gift. If a request fails, stop until the user presses "Load more".
  const isTargetMissing = !!targetEntryId && !records.some(({ id }) => id === targetEntryId);
  const canSearch = isTargetMissing && hasNextPage && !isFetching && !isFetchNextPageError;
  const keyOfPageToSearch = canSearch ? data?.pages.at(-1)?.nextLoadMoreKey : undefined;
  useEffect(() => {
    if (keyOfPageToSearch) void fetchNextPage({ cancelRefetch: false });
  }, [keyOfPageToSearch, fetchNextPage]);

  return {
    records,
    isLoading,
    /** Whether the first page failed to load. */
    hasFailed: isLoadingError,
    isFetching,
    hasNextPage,
    fetchNextPage,
    refetch,
  };
}
