import type { UseQueryResult } from '@tanstack/react-query';
import { useState } from 'react';
import { queryClient } from '@/core/query';
import { communityJobsAtom, useAtomValue } from '@/core/state';
import {
  generateCommunity,
  type CommunityInfo,
  type CommunityOwner,
  type CommunityServerSettings,
} from '../api';
import { communityInfoQuery } from './communityQueries';
import { canRefreshAutomatically, getCommunityGenerationMode } from './generationSettings';
import {
  communityOrdersAtom,
  createOrderMatcher,
  isGenerationRunning,
  placeGenerationOrder,
  type GenerationOrderOptions,
} from './orders';
import { useFirstGeneration } from './useFirstGeneration';
import { useWatchRunningGeneration } from './useWatchRunningGeneration';

/**
 * What has triggered a refresh: the first visit, the user, or the opening of the community from a
 * chat.
 */
export type RefreshTrigger = 'first' | 'manual' | 'auto';

/** Generates posts for a community: the first posts automatically, and later ones on request. */
export function useFeedGeneration(owner: CommunityOwner, info: UseQueryResult<CommunityInfo>) {
  const { botId } = owner;
  const orders = useAtomValue(communityOrdersAtom);
  const jobs = useAtomValue(communityJobsAtom);
  // Ignore orders for comments, because they generate no posts. Count all jobs, because after a
  // restart the app cannot distinguish jobs for posts from jobs for comments.
  const feedOrders = orders.filter(({ target }) => target === 'feed');
  const isRefreshing =
    feedOrders.some(createOrderMatcher(owner)) || jobs.some(createOrderMatcher(owner));
  useWatchRunningGeneration(owner, info.data);
  const [firstError, setFirstError] = useState<{ roleId: string; error: unknown }>();

  /** Rejects if the generation cannot start. */
  async function generate(
    settings: CommunityServerSettings,
    source: RefreshTrigger,
    options?: GenerationOrderOptions,
  ): Promise<void> {
    setFirstError(undefined);
    const mode = getCommunityGenerationMode(settings);
    const order = { ...owner, target: 'feed' as const };
    try {
      await placeGenerationOrder(order, () => generateCommunity(botId, mode), options);
    } catch (error) {
      if (source === 'first') setFirstError({ roleId: owner.roleId, error });
      throw error;
    }
  }

  useFirstGeneration(owner, info, (settings, isFree) =>
    generate(settings, 'first', { hidesLowBalance: isFree }),
  );

  /**
   * Generates new posts, unless a generation is already running, or the source is "auto" and the
   * user allows no automatic posts. Rejects if the generation cannot start.
   */
  async function refreshCommunity(source: RefreshTrigger = 'manual'): Promise<void> {
    if (!botId) throw new Error('Community role is unavailable');
    const cachedInfo = queryClient.getQueryData(communityInfoQuery(owner).queryKey);
    if (!cachedInfo) throw new Error('Community settings are unavailable');
    if (cachedInfo.status === 'GENERATING' || isGenerationRunning(owner)) return;
    if (source === 'auto' && !canRefreshAutomatically(cachedInfo)) return;
    await generate(cachedInfo.settings, source);
  }

  return {
    /** Whether new posts are being generated. */
    isRefreshing,
    /**
     * The reason why the first posts could not be generated. Undefined after a newer request.
     */
    firstRefreshError: firstError?.roleId === owner.roleId ? firstError.error : undefined,
    refreshCommunity,
  };
}
