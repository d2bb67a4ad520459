import { skipToken, useInfiniteQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useMemo } from 'react';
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
 * Fetches the first page of memories. If this succeeds, the server is available, so this function
 * also sends changes that could not be sent earlier. If there were such changes, it fetches the
 * page again, because the first response does not contain them.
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
  // Store each response only once, when it arrives. Later, it could overwrite newer changes.
  const storeUnlessEditing = useEffectEvent((fetched: RemoteMemory[]) => {
    if (!isEditing) storeFetchedMemories(id, fetched);
  });
  useEffect(() => {
    if (remote) storeUnlessEditing(remote);
  }, [remote]);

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
  // Read `isFetching` here, not in `loadMore`: React Query re-renders the component only for fields
  // that it has read while rendering, so `loadMore` would get an outdated value.
  const { data, isFetching } = query;
  const remote = useMemo(() => data?.pages.flatMap(({ memories }) => memories ?? []), [data]);

  /**
   * Loads the next page. If the first page is still being fetched, waits for it, because the list
   * calls this function only once when the user reaches its end. Never rejects.
   */
  async function loadMore(): Promise<void> {
    if (query.isFetchingNextPage) return;
    let latest = query;
    if (isFetching) {
      // Another request is in flight, such as that for the first page. This call only waits for it.
      latest = await query.fetchNextPage({ cancelRefetch: false });
      if (latest.isError) return;
    }
    if (latest.hasNextPage) await latest.fetchNextPage({ cancelRefetch: false });
  }

  return {
    remote,
    isLoading: query.isLoading,
    /** Whether the last request has failed. Earlier pages may still be loaded. */
    hasFailed: query.isError,
    isLoadingMore: query.isFetchingNextPage,
    loadMore: () => void loadMore(),
    reload: query.refetch,
  };
}
