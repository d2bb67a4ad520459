import type { UseQueryResult } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { atomStore, createAtomResetOnSignOut, useAtomValue } from '@/core/state';
import type { CommunityInfo, CommunityOwnerIds } from '../api';
import { areAutomaticPostsAllowed, areFirstPostsFree } from './generationSettings';
import { startCommunityPostGeneration } from './orders';
import { getRunningContentGenerations } from './runningGenerations';

/**
 * Returns the info of a community that has no posts yet. Returns undefined if there are posts, or
 * if the info may be outdated.
 */
export function getCommunityDataIfNoPosts({
  data,
  isFetching,
  isError,
}: UseQueryResult<CommunityInfo>) {
  const isCurrent = !isFetching && !isError;
  return isCurrent && data?.status === 'UNINITIALIZED' ? data : undefined;
}

/**
 * An automatic request for the first posts of a role's community. "sent" means that the server has
 * not responded yet, or has accepted the request.
 */
type FirstPostsRequest =
  | { roleId: string; status: 'sent' }
  | { roleId: string; status: 'failed'; failedAt: number; error: unknown };

/**
 * The last request for first posts. All open community screens share this value, so that no screen
 * repeats the request of another one.
 */
const lastRequestAtom = createAtomResetOnSignOut<FirstPostsRequest | undefined>(undefined);
// Jotai calls the returned function when the last community screen closes. Resetting the value
// allows a new request when the user next opens the community. A request that is still in flight is
// not repeated then, because it is in the list of running generations.
lastRequestAtom.onMount = (setLastRequest) => () => setLastRequest(undefined);

/**
 * Whether the app may request the first posts of a community. After a failed request, the app waits
 * until the community's info has been loaded again, for example because the user has returned or
 * pressed "try again". Otherwise, the app would repeat a failing request endlessly.
 */
function canRequestFirstPosts(
  roleId: string,
  infoLoadedAt: number,
  lastRequest: FirstPostsRequest | undefined,
): boolean {
  if (lastRequest?.roleId !== roleId) return true;
  return lastRequest.status === 'failed' && infoLoadedAt > lastRequest.failedAt;
}

/**
 * Requests the first posts of a community when the user opens it. If the posts cost money, requests
 * them only if the user has allowed automatic posts.
 */
export function useGenerateFirstCommunityPosts(
  owner: CommunityOwnerIds,
  info: UseQueryResult<CommunityInfo>,
) {
  const { profileId, roleId, botId } = owner;
  const shownRequest = useAtomValue(lastRequestAtom);

  /** Never rejects. If the request fails, stores the error in `lastRequestAtom`. */
  async function requestFirstPosts({ settings }: CommunityInfo, isFree: boolean): Promise<void> {
    const request: FirstPostsRequest = { roleId, status: 'sent' };
    atomStore.set(lastRequestAtom, request);
    try {
      await startCommunityPostGeneration(owner, settings, { hidesLowBalance: isFree });
    } catch (error) {
      atomStore.set(lastRequestAtom, (current) =>
        current === request ? { roleId, status: 'failed', failedAt: Date.now(), error } : current,
      );
    }
  }

  const emptyCommunity = getCommunityDataIfNoPosts(info);
  const requestFirstPostsIfAllowed = useEffectEvent(() => {
    if (!emptyCommunity || !roleId || !botId) return;
    const isFree = areFirstPostsFree(emptyCommunity);
    if (!isFree && !areAutomaticPostsAllowed(emptyCommunity.settings)) return;
    // Read the latest state from the store, because another screen may have sent a request since
    // the last render. A second request could cost the user money.
    const isGenerating = getRunningContentGenerations(owner).length > 0;
    const lastRequest = atomStore.get(lastRequestAtom);
    if (isGenerating || !canRequestFirstPosts(roleId, info.dataUpdatedAt, lastRequest)) return;
    void requestFirstPosts(emptyCommunity, isFree);
  });
  // `info.dataUpdatedAt` changes whenever the info is loaded, even if the info itself stays the
  // same. The effect then runs again, and can repeat a failed request for posts.
  const hasNoPosts = !!emptyCommunity;
  useEffect(() => {
    if (hasNoPosts) requestFirstPostsIfAllowed();
  }, [profileId, roleId, botId, hasNoPosts, info.dataUpdatedAt]);

  const hasFailed = shownRequest?.roleId === roleId && shownRequest.status === 'failed';
  return {
    /** Why the first posts could not be generated. Undefined as soon as the next attempt begins. */
    firstPostsError: hasFailed ? shownRequest.error : undefined,
    clearFirstPostsError: (): void =>
      atomStore.set(lastRequestAtom, (current) =>
        current?.status === 'failed' ? { ...current, error: undefined } : current,
      ),
  };
}
