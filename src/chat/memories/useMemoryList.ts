import { skipToken, useInfiniteQuery } from '@tanstack/react-query';
import { useEffect, useMemo, useRef } from 'react';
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

/**
 * Fetches a page of a role's memories from the server. Without `loadMoreKey`, fetches the first
 * page. After the first page, sends local changes that the server has not received yet, unless the
 * user is editing.
 */
async function fetchMemoryPage(
  contact: Contact & { cid: string; serverId: string },
  loadMoreKey: string | undefined,
  isEditing: boolean,
) {
  const { cid, serverId } = contact;
  const fetchPage = () =>
    getChatMemoriesPaginated({ cid, memberId: serverId, limit: PAGE_SIZE, loadMoreKey });
  const page = await fetchPage();
  if (loadMoreKey || isEditing) return page;

  // The request has succeeded, so the server is available. Send the changes that have failed
  // before, and then fetch the page again to include them.
  const hasSentChanges = await sendUnsentMemories(contact);
  return hasSentChanges ? fetchPage() : page;
}

/** Stores the server's memories on the device. Keeps memories that were not uploaded yet. */
function storeServerMemories(roleId: string, remote: RemoteMemory[]): void {
  const role = getContacts().find(({ id }) => id === roleId);
  if (!role) return;
  const memoryList = getCurrentMemoryList(role);
  storeMemoryList(role, getInitialMemoryList({ ...role, memories: '', memoryList }, remote));
}

/**
 * Returns a role's memories on the device, and adds the memories on the server page by page. If a
 * page fails to load, the list keeps the loaded memories.
 */
export function useMemoryList(contact: Contact, isEditing: boolean) {
  const { id, cid, serverId } = contact;
  const { data, ...pages } = useInfiniteQuery({
    queryKey: [queryKeys.chatMemories, cid, serverId],
    queryFn:
      cid && serverId
        ? ({ pageParam }) =>
            fetchMemoryPage({ ...contact, cid, serverId }, pageParam || undefined, isEditing)
        : skipToken,
    initialPageParam: '',
    getNextPageParam: ({ hasMore, loadMoreKey }) => (hasMore && loadMoreKey) || undefined,
    // Do not cache the pages. A cached page would lack memories that the role has added since the
    // user's last visit.
    gcTime: 0,
  });
  const remote = useMemo(() => data?.pages.flatMap(({ memories }) => memories ?? []), [data]);

  useEffect(() => {
    if (remote && !isEditing) storeServerMemories(id, remote);
  }, [id, remote, isEditing]);

  // Whether the list has called `loadMore` before the next page could be loaded. The list calls
  // `loadMore` only once at its end, so the effect below loads the page as soon as possible.
  const isEndReached = useRef(false);
  const { hasNextPage, isFetching, isFetchingNextPage, isError, fetchNextPage } = pages;
  useEffect(() => {
    if (!isEndReached.current || !hasNextPage || isFetching || isError) return;
    isEndReached.current = false;
    void fetchNextPage();
  }, [hasNextPage, isFetching, isError, fetchNextPage]);

  const cached = useMemoryListByCid(cid);
  const list = useMemo((): MemoryItem[] => {
    const deviceList = cached ?? getPreferredMemoryList(contact);
    // Add the memories on the server, because the device may have only the newest ones, which are
    // enough for prompts.
    const mergedList = remote
      ? mergeMemoryLists(deviceList, mapRemoteMemoriesToList(remote))
      : deviceList;
    return ensureMemoryListClientTimestamps(mergedList);
  }, [cached, contact, remote]);

  return {
    list,
    remote,
    isLoading: pages.isLoading,
    /** Whether the last request has failed. `list` can still contain memories. */
    hasFailed: isError,
    isLoadingMore: isFetchingNextPage,
    loadMore() {
      if (hasNextPage && !isFetching) void fetchNextPage();
      else isEndReached.current = !isFetchingNextPage;
    },
    reload: pages.refetch,
  };
}
