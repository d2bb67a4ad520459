import { skipToken, useInfiniteQuery, type UseInfiniteQueryResult } from '@tanstack/react-query';
import { useEffect, useMemo, useState } from 'react';
import { getInitialMemoryList, mapRemoteMemoriesToList, mergeMemoryLists } from '@/ai/memories';
import { queryKeys } from '@/core/query';
import { getContacts } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import { ensureMemoryListClientTimestamps, getPreferredMemoryList } from '@/roles/memories';
import {
  getChatMemoriesPaginated,
  getCurrentMemoryList,
  sendUnsentMemories,
  storeMemoryList,
  useMemoryListByCid,
  type RemoteMemory,
} from '@/roles/memorySync';

const PAGE_SIZE = 30;

type RoleOnServer = Contact & { cid: string; serverId: string };

const fetchMemoryPage = ({ cid, serverId }: RoleOnServer, loadMoreKey?: string) =>
  getChatMemoriesPaginated({ cid, memberId: serverId, limit: PAGE_SIZE, loadMoreKey });

/**
 * Fetches the first page of memories. If that succeeds, the server is available, so also sends
 * local changes that have failed before, and then fetches the page again to include them.
 */
async function sendChangesAndFetchFirstPage(role: RoleOnServer) {
  const page = await fetchMemoryPage(role);
  const hasSentChanges = await sendUnsentMemories(role);
  return hasSentChanges ? fetchMemoryPage(role) : page;
}

/** Stores the server's memories on the device. Keeps memories that were not uploaded yet. */
function storeServerMemories(roleId: string, remote: RemoteMemory[]): void {
  const role = getContacts().find(({ id }) => id === roleId);
  if (!role) return;
  const memoryList = getCurrentMemoryList(role);
  // `memories` is the text in which earlier app versions stored the memories. `memoryList` contains
  // them already, so leave the text out.
  storeMemoryList(role, getInitialMemoryList({ ...role, memories: '', memoryList }, remote));
}

/**
 * Returns a role's memories: those on this device, and those on the server, which are loaded page
 * by page. If a page fails to load, the list keeps the loaded memories.
 *
 * Unless the user is editing, also synchronizes the memories: the request for the first page sends
 * local changes that have failed before, and each response is stored on the device.
 */
export function useMemoryList(contact: Contact, isEditing: boolean) {
  const { remote, ...loading } = useServerMemories(contact, { canSendChanges: !isEditing });

  const { id, cid } = contact;
  useEffect(() => {
    if (remote && !isEditing) storeServerMemories(id, remote);
  }, [id, remote, isEditing]);

  const cached = useMemoryListByCid(cid);
  const list = useMemo((): MemoryItem[] => {
    const deviceList = cached ?? getPreferredMemoryList(contact);
    // Add the server's memories to the list, because the device may have only the newest ones,
    // which are enough for prompts.
    const mergedList = remote
      ? mergeMemoryLists(deviceList, mapRemoteMemoriesToList(remote))
      : deviceList;
    return ensureMemoryListClientTimestamps(mergedList);
  }, [cached, contact, remote]);

  return { list, remote, ...loading };
}

/**
 * Loads a role's memories from the server, page by page. `remote` contains the memories of all
 * loaded pages. `canSendChanges` decides whether a request for the first page may also send local
 * changes. This does not change the response, so it is not part of the query key.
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
 * Returns a function that loads the next page. The list calls this function only once when it
 * reaches its end. If another request is running at that moment, the page is loaded afterwards.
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
      // Let the effect load the page after the current request. While the first page is loading, the
      // list shows the device's memories, so the next page is the second one.
      setWantedPageCount(Math.max(loadedPageCount, 1) + 1);
    }
  };
}
