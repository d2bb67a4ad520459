import type { UseQueryResult } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useRef } from 'react';
import { queryClient } from '@/core/query';
import type { CommunityInfo, CommunityOwnerIds } from '../api';
import { communityInfoQuery } from './communityQueries';
import { areAutomaticPostsAllowed, areFirstPostsFree } from './generationSettings';
import { orderFeedPosts } from './orders';
import { isGenerationRunning } from './runningGenerations';

/** Returns the community's info if it is up to date and the community has no posts yet. */
export function getInfoOfEmptyCommunity({
  data,
  isFetching,
  isError,
}: UseQueryResult<CommunityInfo>) {
  const isCurrent = !isFetching && !isError;
  return isCurrent && data?.status === 'UNINITIALIZED' ? data : undefined;
}

/** An automatic order of the first posts of a role's community. */
interface FirstPostsOrder {
  roleId: string;
  /**
   * Set after the order has failed: the time at which the community's info was last loaded. It is
   * missing while the order is in flight and after the server has accepted it.
   */
  infoLoadedAtFailure?: number;
}

/** Whether a screen may order the first posts, so that it does not pay twice for the same posts. */
function canOrderFirstPosts(
  roleId: string,
  infoLoadedAt: number,
  lastOrder: FirstPostsOrder | undefined,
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
  /** The last order of this screen. For the orders of other screens, see `isGenerationRunning`. */
  const lastOrder = useRef<FirstPostsOrder>(undefined);

  /** Never rejects. */
  const orderFirstPosts = useEffectEvent(async (emptyInfo: CommunityInfo): Promise<void> => {
    const { roleId, botId } = owner;
    const isFree = areFirstPostsFree(emptyInfo);
    const isAllowed = isFree || areAutomaticPostsAllowed(emptyInfo.settings);
    if (!roleId || !botId || !isAllowed || isGenerationRunning(owner)) return;
    if (!canOrderFirstPosts(roleId, info.dataUpdatedAt, lastOrder.current)) return;

    const order: FirstPostsOrder = { roleId };
    lastOrder.current = order;
    setFailure(undefined);
    try {
      await orderFeedPosts(owner, emptyInfo.settings, { hidesLowBalance: isFree });
    } catch (error) {
      setFailure({ roleId, error });
      // The failed order may itself have loaded the info again. Read the time from the cache, so
      // that this reload does not count as a reason for another order.
      const infoState = queryClient.getQueryState(communityInfoQuery(owner).queryKey);
      order.infoLoadedAtFailure = infoState?.dataUpdatedAt;
    }
  });

  // Run the effect after each load of the info. Depend on `info.dataUpdatedAt`, because `emptyInfo`
  // stays the same object if nothing has changed.
  const emptyInfo = getInfoOfEmptyCommunity(info);
  const { profileId, roleId, botId } = owner;
  useEffect(() => {
    if (emptyInfo) void orderFirstPosts(emptyInfo);
  }, [profileId, roleId, botId, emptyInfo, info.dataUpdatedAt]);
}
