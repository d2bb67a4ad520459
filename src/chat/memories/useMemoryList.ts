import { skipToken, useInfiniteQuery, type UseInfiniteQueryResult } from '@tanstack/react-query';
import { useEffect, useMemo, useState } from 'react';
import { getInitialMemoryList, mapRemoteMemoriesToList, mergeMemoryLists } from '@/ai/memories';
import { queryKeys } from '@/core/query';
import { getContacts } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import { ensureMemoryListClientTimestamps, getPreferredMemoryList } from '@/roles/memories';
import {
  getChatMemoriesPaginated,
  getRoleMemories,
  sendUnsentMemories,
  storeRoleMemories,
  useMemoryListByCid,
  type RemoteMemory,
} from '@/roles/memorySync';

const PAGE_SIZE = 30;

type ContactWithServerIds = Contact & { cid: string; serverId: string };

const fetchMemoryPage = ({ cid, serverId }: ContactWithServerIds, loadMoreKey?: string) =>
  getChatMemoriesPaginated({ cid, memberId: serverId, limit: PAGE_SIZE, loadMoreKey });

/**
 * Fetches the first page of memories, and then uploads changes that could not be sent earlier. If
 * there were such changes, fetches the page again, because it must contain them.
 */
async function sendChangesAndFetchFirstPage(role: ContactWithServerIds) {
  const page = await fetchMemoryPage(role);
  const hasSentChanges = await sendUnsentMemories(role);
  return hasSentChanges ? fetchMemoryPage(role) : page;
}

/** Stores the server's memories on the device. Keeps memories that were not uploaded yet. */
function storeFetchedMemories(roleId: string, remote: RemoteMemory[]): void {
  const role = getContacts().find(({ id }) => id === roleId);
  if (!role) return;
  const memoryList = getRoleMemories(role);
  // The text `memories` contains the same memories in the format of earlier app versions, so leave
  // the text out.
  storeRoleMemories(role, getInitialMemoryList({ ...role, memories: '', memoryList }, remote));
}

/**
 * Returns a role's memories from this device and from the server, page by page. Also synchronizes
 * the two, but not while the user is editing.
 */
export function useMemoryList(contact: Contact, isEditing: boolean) {
  const { remote, ...loading } = useServerMemories(contact, { canSendChanges: !isEditing });

  const { id, cid } = contact;
  useEffect(() => {
    if (remote && !isEditing) storeFetchedMemories(id, remote);
  }, [id, remote, isEditing]);

  const cached = useMemoryListByCid(cid);
  const list = useMemo((): MemoryItem[] => {
    const deviceList = cached ?? getPreferredMemoryList(contact);
    // The device may have only the newest memories, so add the older memories from the server.
    const mergedList = remote
      ? mergeMemoryLists(deviceList, mapRemoteMemoriesToList(remote))
      : deviceList;
    return ensureMemoryListClientTimestamps(mergedList);
  }, [cached, contact, remote]);

  return { list, remote, ...loading };
}

/**
 * Loads a role's memories from the server, page by page. If `canSendChanges` is true, also sends
 * changes that this device could not send earlier. Do not add `canSendChanges` to the query key:
 * the response is the same, and would be fetched twice.
 */
function useServerMemories(contact: Contact, { canSendChanges }: { canSendChanges: boolean }) {
  const { cid, serverId } = contact;
  const query = useInfiniteQuery({
    queryKey: [queryKeys.chatMemories, cid, serverId],
    queryFn:
      cid && serverId
        ? ({ pageParam: loadMoreKey }) => {
            const role = { ...contact, cid, serverId };
            if (loadMoreKey) return fetchMemoryPage(role, loadMoreKey);
            return canSendChanges ? sendChangesAndFetchFirstPage(role) : fetchMemoryPage(role);
          }
        : skipToken,
    initialPageParam: '',
    getNextPageParam: ({ hasMore, loadMoreKey }) => (hasMore && loadMoreKey) || undefined,
    // Do not cache the pages. A cached page would lack memories that the role has added since the
    // user's last visit.
    gcTime: 0,
  });
  const { data } = query;
  const remote = useMemo(() => data?.pages.flatMap(({ memories }) => memories ?? []), [data]);
  return {
    remote,
    isLoading: query.isLoading,
    /** Whether the last request has failed. Earlier pages may still be loaded. */
    hasFailed: query.isError,
    isLoadingMore: query.isFetchingNextPage,
    loadMore: useLoadMore(query, data?.pages.length ?? 0),
    reload: query.refetch,
  };
}

type PagedQuery = Pick<
  UseInfiniteQueryResult,
  'hasNextPage' | 'isFetching' | 'isFetchingNextPage' | 'isError' | 'fetchNextPage'
>;

/**
 * Returns a function that loads the next page. The list calls the function only once when the user
 * reaches the end. If another request is in flight at that time, the next page is loaded after that
 * request.
 */
function useLoadMore(
  { hasNextPage, isFetching, isFetchingNextPage, isError, fetchNextPage }: PagedQuery,
  loadedPageCount: number,
): () => void {
  const [wantedPageCount, setWantedPageCount] = useState(1);
  const canLoadNextPage = hasNextPage && !isFetching;
  // Do not repeat a failed request automatically.
  const mustLoadNextPage = canLoadNextPage && !isError && wantedPageCount > loadedPageCount;
  useEffect(() => {
    if (mustLoadNextPage) void fetchNextPage();
  }, [mustLoadNextPage, fetchNextPage]);

  return () => {
    if (canLoadNextPage) {
      void fetchNextPage();
    } else if (!isFetchingNextPage) {
      // If another request is in progress, the effect above loads the next page afterwards. While
      // the first page is loading, `loadedPageCount` is still 0, so count that page as loaded.
      setWantedPageCount(Math.max(loadedPageCount, 1) + 1);
    }
  };
}
