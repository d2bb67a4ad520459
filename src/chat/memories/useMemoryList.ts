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
 * Fetches one page of a role's memories from the server. Without `loadMoreKey`, fetches the first
 * page. Unless the user is editing, first sends changes that could not be sent before.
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

  // The first page has arrived, so the server can be reached. Send the changes that have failed
  // before, and fetch the page again to include them.
  const hasSentChanges = await sendUnsentMemories(contact);
  return hasSentChanges ? fetchPage() : page;
}

/** Stores the server's memories on the device. Keeps memories that are not uploaded yet. */
function storeServerMemories(roleId: string, remote: RemoteMemory[]): void {
  const role = getContacts().find(({ id }) => id === roleId);
  if (!role) return;
  const memoryList = getCurrentMemoryList(role);
  storeMemoryList(role, getInitialMemoryList({ ...role, memories: '', memoryList }, remote));
}

/**
 * Returns the memories on the device, and loads those on the server page by page. If a page fails,
 * the memories that are already loaded stay in the list.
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
    // Do not cache the pages, which would hide memories that the role has added since the last
    // visit.
    gcTime: 0,
  });
  const remote = useMemo(() => data?.pages.flatMap(({ memories }) => memories ?? []), [data]);

  useEffect(() => {
    if (remote && !isEditing) storeServerMemories(id, remote);
  }, [id, remote, isEditing]);

  // The list calls `loadMore` only once when its end is reached, and perhaps before the first page
  // has loaded. Remember the call, and load the next page later.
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
    // The device may have only the newest memories, which are enough for prompts, so add those of
    // the server.
    const mergedList = remote
      ? mergeMemoryLists(deviceList, mapRemoteMemoriesToList(remote))
      : deviceList;
    return ensureMemoryListClientTimestamps(mergedList);
  }, [cached, contact, remote]);

  return {
    list,
    remote,
    isLoading: pages.isLoading,
    /** Whether the last request has failed. There may still be memories in the list. */
    hasFailed: isError,
    isLoadingMore: isFetchingNextPage,
    loadMore() {
      if (hasNextPage && !isFetching) void fetchNextPage();
      else isEndReached.current = !isFetchingNextPage;
    },
    reload: pages.refetch,
  };
}
