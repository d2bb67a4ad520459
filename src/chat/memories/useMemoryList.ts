import { skipToken, useInfiniteQuery } from '@tanstack/react-query';
import { useEffect, useMemo, useRef } from 'react';
import { getInitialMemoryList, mapRemoteMemoriesToList, mergeMemoryLists } from '@/ai/memories';
import { queryKeys } from '@/core/query';
import { getContacts } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import { ensureMemoryListClientTimestamps, getPreferredMemoryList } from '@/roles/memories';
import {
  getChatMemoriesPaginated,
  getStoredMemoryList,
  sendUnsentMemories,
  storeMemoryList,
  useMemoryListByCid,
  type RemoteMemory,
} from '@/roles/memorySync';

const PAGE_SIZE = 30;

/** The device takes over what the server says, and keeps what the server has yet to get. */
function takeServerList(roleId: string, remote: RemoteMemory[]): void {
  const role = getContacts().find(({ id }) => id === roleId);
  if (!role) return;
  const memoryList = getStoredMemoryList(role);
  storeMemoryList(role, getInitialMemoryList({ ...role, memories: '', memoryList }, remote));
}

/** What a role remembers: here, and on the server page by page. */
export function useMemoryList(contact: Contact, isEditing: boolean) {
  const { id, cid, serverId } = contact;
  const { data, ...pages } = useInfiniteQuery({
    queryKey: [queryKeys.chatMemories, cid, serverId],
    queryFn:
      cid && serverId
        ? async ({ pageParam }) => {
            const loadMoreKey = pageParam || undefined;
            const read = () =>
              getChatMemoriesPaginated({ cid, memberId: serverId, limit: PAGE_SIZE, loadMoreKey });
            const page = await read();
            // The server answers again, so it gets what has failed before, and lists that too.
            const isOutdated = !pageParam && !isEditing && (await sendUnsentMemories(contact));
            return isOutdated ? read() : page;
          }
        : skipToken,
    initialPageParam: '',
    getNextPageParam: ({ hasMore, loadMoreKey }) => (hasMore && loadMoreKey) || undefined,
    // Old pages would take away what the role has come to remember since the last visit.
    gcTime: 0,
  });
  const remote = useMemo(() => data?.pages.flatMap(({ memories }) => memories ?? []), [data]);

  useEffect(() => {
    if (remote && !isEditing) takeServerList(id, remote);
  }, [id, remote, isEditing]);

  // The list reports its end once, which may be before there is a page to follow.
  const isEndReached = useRef(false);
  const { hasNextPage, isFetching, isFetchingNextPage, isError, fetchNextPage } = pages;
  useEffect(() => {
    if (!isEndReached.current || !hasNextPage || isFetching || isError) return;
    isEndReached.current = false;
    void fetchNextPage();
  }, [hasNextPage, isFetching, isError, fetchNextPage]);

  const cached = useMemoryListByCid(cid);
  const list = useMemo((): MemoryItem[] => {
    const own = cached ?? getPreferredMemoryList(contact);
    // Prompts need the newest ones only, and their readers may cut the device's list meanwhile.
    const known = remote ? mergeMemoryLists(own, mapRemoteMemoriesToList(remote)) : own;
    return ensureMemoryListClientTimestamps(known);
  }, [cached, contact, remote]);

  return {
    list,
    remote,
    isLoading: pages.isLoading,
    /** The device may know of memories all the same. */
    hasFailed: isError,
    isLoadingMore: isFetchingNextPage,
    loadMore() {
      if (hasNextPage && !isFetching) void fetchNextPage();
      else isEndReached.current = !isFetchingNextPage;
    },
    reload: pages.refetch,
  };
}
