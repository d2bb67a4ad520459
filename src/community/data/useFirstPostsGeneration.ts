import type { UseQueryResult } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useState } from 'react';
import { queryClient } from '@/core/query';
import type { CommunityInfo, CommunityOwner } from '../api';
import { communityInfoQuery } from './communityQueries';
import { areAutomaticPostsAllowed } from './generationSettings';
import { isGenerationRunning } from './orders';

/** An automatic request for the first posts of a role's community. */
type FirstPostsRequest =
  /** The request is in flight or has succeeded. */
  | { kind: 'sent'; roleId: string }
  /**
   * The request has failed. Repeat it only after the app has loaded the community's info again,
   * later than `infoLoadedAt`.
   */
  | { kind: 'failed'; roleId: string; infoLoadedAt: number };

/**
 * Remembers the last request of one screen, so that the screen does not pay twice for the same
 * posts. Each screen has its own record, so another screen can try again after a failure.
 * `isGenerationRunning` prevents two requests at the same time.
 */
function createFirstPostsRequestRecord() {
  let lastRequest: FirstPostsRequest | undefined;
  return {
    /**
     * Whether to request the first posts of a role's community. After a failure, the app must first
     * load the community's info again.
     */
    canRequest(roleId: string, infoLoadedAt: number): boolean {
      if (lastRequest?.roleId !== roleId) return true;
      return lastRequest.kind === 'failed' && infoLoadedAt > lastRequest.infoLoadedAt;
    },
    /** Records a new request. Returns a function that must be called if the request fails. */
    recordRequest(roleId: string): (infoLoadedAt: number) => void {
      const request: FirstPostsRequest = { kind: 'sent', roleId };
      lastRequest = request;
      return function recordFailure(infoLoadedAt) {
        // If the screen has requested the first posts of another role in the meantime, keep the
        // record of that request.
        if (lastRequest === request) lastRequest = { kind: 'failed', roleId, infoLoadedAt };
      };
    },
  };
}

/**
 * Returns the time at which the cached info was loaded, or Infinity if there is no cached info.
 * With Infinity, a failed request is never repeated.
 */
const getInfoLoadedAt = (owner: CommunityOwner): number =>
  queryClient.getQueryState(communityInfoQuery(owner).queryKey)?.dataUpdatedAt ?? Infinity;

export const areFirstPostsFree = ({ generationPricing }: CommunityInfo): boolean =>
  generationPricing?.postsFree?.canUseFreeNow === true;

/** Returns the community's info if it is up to date and the community has no posts yet. */
export function getInfoIfNoPosts({ data, isFetching, isError }: UseQueryResult<CommunityInfo>) {
  const isCurrent = !isFetching && !isError;
  return isCurrent && data?.status === 'UNINITIALIZED' ? data : undefined;
}

/**
 * Generates the first posts of a community when the user opens it. Does nothing if there are posts,
 * or if the posts cost something and the user does not allow automatic posts. `generate` must
 * reject if the generation cannot start, and must show the reason to the user. `owner` must be
 * memoized.
 */
export function useFirstPostsGeneration(
  owner: CommunityOwner,
  info: UseQueryResult<CommunityInfo>,
  generate: (settings: CommunityInfo['settings'], isFree: boolean) => Promise<void>,
): void {
  const [requestRecord] = useState(createFirstPostsRequestRecord);

  const generateFirstPosts = useEffectEvent((emptyInfo: CommunityInfo) => {
    const { roleId, botId } = owner;
    const isFree = areFirstPostsFree(emptyInfo);
    const isAllowed = isFree || areAutomaticPostsAllowed(emptyInfo.settings);
    if (!roleId || !botId || !isAllowed || isGenerationRunning(owner)) return;
    if (!requestRecord.canRequest(roleId, info.dataUpdatedAt)) return;

    const recordFailure = requestRecord.recordRequest(roleId);
    generate(emptyInfo.settings, isFree).catch(() => {
      // The failed request may itself have loaded the info again. Read the time from the cache, so
      // that this reload does not count as a reason for another request.
      recordFailure(getInfoLoadedAt(owner));
    });
  });

  // Run the effect after each load of the info. Depend on `info.dataUpdatedAt`, because `emptyInfo`
  // stays the same object if nothing has changed.
  const emptyInfo = getInfoIfNoPosts(info);
  useEffect(() => {
    if (emptyInfo) generateFirstPosts(emptyInfo);
  }, [owner, emptyInfo, info.dataUpdatedAt]);
}
