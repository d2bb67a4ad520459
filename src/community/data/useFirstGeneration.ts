import type { UseQueryResult } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useRef } from 'react';
import { queryClient } from '@/core/query';
import type { CommunityInfo, CommunityOwner } from '../api';
import { communityInfoQuery } from './communityQueries';
import { areAutomaticPostsAllowed } from './generationSettings';
import { isGenerationRunning } from './orders';

/** An automatic request for the first posts of a role's community. */
type FirstPostsRequest =
  /** The request has not failed so far. */
  | { kind: 'sent'; roleId: string }
  /**
   * The request has failed. `infoLoadedAt` is the time at which the community's info had last been
   * loaded. Only newer info allows another request.
   */
  | { kind: 'failed'; roleId: string; infoLoadedAt: number };

/**
 * Whether the first posts of a role may be requested. After a failure, only newer info leads to
 * another request. Otherwise, each render would repeat a failed, paid request.
 */
function canRequestFirstPosts(
  lastRequest: FirstPostsRequest | undefined,
  roleId: string,
  infoLoadedAt: number,
): boolean {
  if (lastRequest?.roleId !== roleId) return true;
  return lastRequest.kind === 'failed' && infoLoadedAt > lastRequest.infoLoadedAt;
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
 * Generates the first posts when the user opens a community without posts, if these posts are free
 * or the user allows automatic posts. `generate` must reject if the generation cannot start, and
 * must show the reason to the user. `owner` must be memoized.
 */
export function useFirstGeneration(
  owner: CommunityOwner,
  info: UseQueryResult<CommunityInfo>,
  generate: (settings: CommunityInfo['settings'], isFree: boolean) => Promise<void>,
): void {
  /** The last request by this screen, stored to prevent a second payment for the same posts. */
  const lastRequest = useRef<FirstPostsRequest>(undefined);

  const generateFirstPosts = useEffectEvent((emptyInfo: CommunityInfo) => {
    const { roleId, botId } = owner;
    const isFree = areFirstPostsFree(emptyInfo);
    const isAllowed = isFree || areAutomaticPostsAllowed(emptyInfo.settings);
    if (!roleId || !botId || !isAllowed || isGenerationRunning(owner)) return;
    if (!canRequestFirstPosts(lastRequest.current, roleId, info.dataUpdatedAt)) return;

    const request: FirstPostsRequest = { kind: 'sent', roleId };
    lastRequest.current = request;
    generate(emptyInfo.settings, isFree).catch(() => {
      // If the screen has requested the first posts of another role in the meantime, keep the
      // record of that request.
      if (lastRequest.current !== request) return;
      lastRequest.current = { kind: 'failed', roleId, infoLoadedAt: getInfoLoadedAt(owner) };
    });
  });

  // Also run the effect when the info was loaded again without any change. Only
  // `info.dataUpdatedAt` shows this, because the data stays the same object.
  const emptyInfo = getInfoIfNoPosts(info);
  useEffect(() => {
    if (emptyInfo) generateFirstPosts(emptyInfo);
  }, [owner, emptyInfo, info.dataUpdatedAt]);
}
