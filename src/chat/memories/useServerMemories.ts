import { skipToken, useInfiniteQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { queryKeys } from '@/core/query';
import type { Contact } from '@/model';
import { getChatMemoriesPaginated, sendUnsentMemories } from '@/roles/memorySync';

const PAGE_SIZE = 30;

type RoleOnServer = Contact & { cid: string; serverId: string };

const fetchMemoryPage = ({ cid, serverId }: RoleOnServer, loadMoreKey?: string) =>
  getChatMemoriesPaginated({ cid, memberId: serverId, limit: PAGE_SIZE, loadMoreKey });

/**
 * Fetches the first page of memories. If this succeeds, the server is available, so this function
 * also sends changes that could not be sent earlier.
 */
async function fetchFirstPageAndSendChanges(role: RoleOnServer) {
  const page = await fetchMemoryPage(role);
  const hasSentChanges = await sendUnsentMemories(role);
  return hasSentChanges ? fetchMemoryPage(role) : page;
}

/**
 * Loads a role's memories from the server, page by page, newest first. Also sends changes that this
 * device could not send earlier, except while the user is editing, because the next save sends them.
 */
export function useServerMemories(contact: Contact, isEditing: boolean) {
  const { cid, serverId } = contact;
  /** Undefined if the role exists only on this device. The server then has no memories. */
  const role: RoleOnServer | undefined =
    cid && serverId ? { ...contact, cid, serverId } : undefined;
  const fetchFirstPage = isEditing ? fetchMemoryPage : fetchFirstPageAndSendChanges;
  const query = useInfiniteQuery({
    queryKey: [queryKeys.chatMemories, cid, serverId],
    queryFn: role
      ? ({ pageParam: loadMoreKey }) =>
          loadMoreKey ? fetchMemoryPage(role, loadMoreKey) : fetchFirstPage(role)
      : skipToken,
    initialPageParam: '',
    getNextPageParam: ({ hasMore, loadMoreKey }) => (hasMore && loadMoreKey) || undefined,
    // Do not cache the pages. A cached page would lack memories that the role has added since the
    // user's last visit.
    gcTime: 0,
  });
  const { data, hasNextPage, isFetching, isFetchingNextPage } = query;

  /** Loads the next page. Never rejects. */
  async function loadMore(): Promise<void> {
    /** If a request is in flight, waits for that request instead of starting one. */
    const fetchNextPageOrWait = () => query.fetchNextPage({ cancelRefetch: false });

    if (isFetchingNextPage) return;
    if (isFetching) {
      // Another request is in flight, such as that for the first page. Load the next page
      // afterwards, because the list calls this function only once when the user reaches its end.
      const current = await fetchNextPageOrWait();
      if (!current.hasNextPage || current.isError) return;
    } else if (!hasNextPage) {
      return;
    }
    await fetchNextPageOrWait();
  }

  return {
    /** The memories of each loaded page. Undefined until the first page has arrived. */
    pages: useMemo(() => data?.pages.map(({ memories = [] }) => memories), [data]),
    isLoading: query.isLoading,
    /** Whether the last request has failed. Earlier pages may still be loaded. */
    hasFailed: query.isError,
    isLoadingMore: isFetchingNextPage,
    loadMore: () => void loadMore(),
    reload(): void {
      if (role) void query.refetch();
    },
  };
}
