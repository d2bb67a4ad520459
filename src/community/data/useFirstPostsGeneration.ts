import type { UseQueryResult } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useRef } from 'react';
import { queryClient } from '@/core/query';
import type { CommunityInfo, CommunityOwnerIds } from '../api';
import { communityInfoQuery } from './communityQueries';
import { areAutomaticPostsAllowed, areFirstPostsFree } from './generationSettings';
import { startFeedPostGeneration } from './orders';
import { isPostOrCommentGenerationRunning } from './runningGenerations';

/**
 * Returns the info of a community without posts. Returns undefined if the community has posts, or
 * until its info is up to date.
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
 * A request to generate the first posts of a role's community, which the app sends automatically.
 */
interface FirstPostsGenerationRequest {
  roleId: string;
  /**
   * Set after the order has failed: the time at which the community's info was last loaded. The app
   * repeats the order only after loading the info again.
   */
  infoLoadedAtFailure?: number;
}

/**
 * Whether to order a community's first posts. Prevents a second order, so that the user does not
 * pay twice.
 */
function canRequestFirstPostsGeneration(
  roleId: string,
  infoLoadedAt: number,
  lastOrder: FirstPostsGenerationRequest | undefined,
): boolean {
  if (lastOrder?.roleId !== roleId) return true;
  const { infoLoadedAtFailure } = lastOrder;
  const hasFailed = infoLoadedAtFailure !== undefined;
  // Repeat a failed order only after the info has been loaded again, for example because the user
  // has returned or pressed "try again".
  return hasFailed && infoLoadedAt > infoLoadedAtFailure;
}

/** The reason why the first posts of a role's community could not be generated. */
export interface FirstPostsFailure {
  roleId: string;
  error: unknown;
}

/**
 * Orders the first posts of a community when the user opens it. Does nothing if there are posts, or
 * if the posts cost something and the user does not allow automatic posts. `setFailure` receives
 * undefined when an order begins, and the failure if the server does not accept the order.
 */
export function useFirstPostsGeneration(
  owner: CommunityOwnerIds,
  info: UseQueryResult<CommunityInfo>,
  setFailure: (failure: FirstPostsFailure | undefined) => void,
): void {
  /** The latest order of this screen. Prevents a second order, which would cost money again. */
  const lastOrder = useRef<FirstPostsGenerationRequest>(undefined);

  /**
   * Orders the first posts if this is allowed and necessary. Never rejects: errors go to
   * `setFailure`.
   */
  const requestFirstPostsGeneration = useEffectEvent(
    async (emptyInfo: CommunityInfo): Promise<void> => {
      const { roleId, botId } = owner;
      const isFree = areFirstPostsFree(emptyInfo);
      const isAllowed = isFree || areAutomaticPostsAllowed(emptyInfo.settings);
      if (!roleId || !botId || !isAllowed || isPostOrCommentGenerationRunning(owner)) return;
      if (!canRequestFirstPostsGeneration(roleId, info.dataUpdatedAt, lastOrder.current)) return;

      const order: FirstPostsGenerationRequest = { roleId };
      lastOrder.current = order;
      setFailure(undefined);
      try {
        await startFeedPostGeneration(owner, emptyInfo.settings, { hidesLowBalance: isFree });
      } catch (error) {
        setFailure({ roleId, error });
        // Read the time from the cache, because the order may have reloaded the info before it
        // failed. Otherwise, that reload would trigger the same order again, in an endless loop.
        const infoState = queryClient.getQueryState(communityInfoQuery(owner).queryKey);
        order.infoLoadedAtFailure = infoState?.dataUpdatedAt;
      }
    },
  );

  // Run this effect after each load of the info, even if the info is unchanged. In that case, only
  // `info.dataUpdatedAt` changes.
  const emptyInfo = getCommunityDataIfNoPosts(info);
  const { profileId, roleId, botId } = owner;
  useEffect(() => {
    if (emptyInfo) void requestFirstPostsGeneration(emptyInfo);
  }, [profileId, roleId, botId, emptyInfo, info.dataUpdatedAt]);
}
