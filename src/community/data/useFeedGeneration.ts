import type { UseQueryResult } from '@tanstack/react-query';
import { useState } from 'react';
import { queryClient } from '@/core/query';
import { useAtomValue } from '@/core/state';
import {
  generateCommunity,
  type CommunityInfo,
  type CommunityOwner,
  type CommunityServerSettings,
} from '../api';
import { communityInfoQuery } from './communityQueries';
import { canRefreshAutomatically, getCommunityGenerationMode } from './generationSettings';
import {
  createOrderMatcher,
  feedGenerationsAtom,
  isGenerationRunning,
  placeGenerationOrder,
  type GenerationOrderOptions,
} from './orders';
import { useFirstPostsGeneration } from './useFirstPostsGeneration';
import { useWatchRunningGeneration } from './useWatchRunningGeneration';

/**
 * What has triggered a refresh: the first visit, the user, or the opening of the community from a
 * chat.
 */
export type RefreshTrigger = 'first' | 'manual' | 'auto';

/** Generates posts for a community: the first posts automatically, and later ones on request. */
export function useFeedGeneration(owner: CommunityOwner, info: UseQueryResult<CommunityInfo>) {
  const { botId } = owner;
  const isRefreshing = useAtomValue(feedGenerationsAtom).some(createOrderMatcher(owner));
  useWatchRunningGeneration(owner, info.data);
  const [firstError, setFirstError] = useState<{ roleId: string; error: unknown }>();

  /** Rejects if the generation cannot start. */
  async function generate(
    settings: CommunityServerSettings,
    options?: GenerationOrderOptions,
  ): Promise<void> {
    setFirstError(undefined);
    const mode = getCommunityGenerationMode(settings);
    const order = { ...owner, target: 'feed' as const };
    await placeGenerationOrder(order, () => generateCommunity(botId, mode), options);
  }

  useFirstPostsGeneration(owner, info, async (settings, isFree) => {
    try {
      await generate(settings, { hidesLowBalance: isFree });
    } catch (error) {
      setFirstError({ roleId: owner.roleId, error });
      throw error;
    }
  });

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
    await generate(cachedInfo.settings);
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
