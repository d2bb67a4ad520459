import type { UseQueryResult } from '@tanstack/react-query';
import { useEffect, useRef, useState } from 'react';
import { queryClient } from '@/core/query';
import {
  communityKeys,
  getCommunityKeyPrefix,
  type CommunityInfo,
  type CommunityOwner,
} from '../api';
import { isGenerationRunning } from './orders';

/** An automatic attempt to generate the first posts of a role's community. */
interface GenerationAttempt {
  roleId: string;
  /**
   * Set when the attempt has failed: the time at which the community's info had last been loaded.
   * Only newer info leads to another attempt.
   */
  infoTimeAtFailure?: number;
}

const getInfoLoadedAt = (owner: CommunityOwner): number | undefined =>
  queryClient.getQueryState(communityKeys.info(getCommunityKeyPrefix(owner)))?.dataUpdatedAt;

/**
 * Generates the first posts when the user opens a community without posts, and welcomes the user if
 * these posts are free. `generate` must reject if the generation cannot start, and must show the
 * reason to the user.
 */
export function useFirstGeneration(
  owner: CommunityOwner,
  info: UseQueryResult<CommunityInfo>,
  generate: (settings: CommunityInfo['settings'], isFree: boolean) => Promise<void>,
) {
  const [welcomeRoleId, setWelcomeRoleId] = useState<string | null>(null);
  const dismissedRoleIds = useRef(new Set<string>());
  /** The last attempt on this screen, stored to prevent a second payment for the same posts. */
  const lastAttempt = useRef<GenerationAttempt | null>(null);

  const { data, isFetching, isError, dataUpdatedAt } = info;
  const { roleId, botId } = owner;

  useEffect(() => {
    if (isFetching || isError || !roleId || !botId || data?.status !== 'UNINITIALIZED') return;
    const { settings, generationPricing } = data;
    const isFree = generationPricing?.postsFree?.canUseFreeNow === true;
    if (isFree && !dismissedRoleIds.current.has(roleId)) setWelcomeRoleId(roleId);

    const isAutomatic = settings.autoRefreshBotPosts || settings.autoRefreshNpcPosts;
    if (isGenerationRunning(owner) || (!isFree && !isAutomatic)) return;
    const previous = lastAttempt.current;
    if (previous?.roleId === roleId) {
      const { infoTimeAtFailure } = previous;
      const canRepeat = infoTimeAtFailure !== undefined && dataUpdatedAt > infoTimeAtFailure;
      if (!canRepeat) return;
    }

    const attempt: GenerationAttempt = { roleId };
    lastAttempt.current = attempt;
    generate(settings, isFree).catch(() => {
      attempt.infoTimeAtFailure = getInfoLoadedAt(owner);
    });
    // eslint-disable-next-line react-hooks/exhaustive-deps -- Run only when the info has been loaded. Running after each render would repeat a failed, paid request in a loop.
  }, [owner, data, isFetching, isError, dataUpdatedAt]);

  function dismissWelcome(dismissedRoleId: string): void {
    dismissedRoleIds.current.add(dismissedRoleId);
    setWelcomeRoleId((shownRoleId) => (shownRoleId === dismissedRoleId ? null : shownRoleId));
  }
  return { welcomeRoleId, dismissWelcome };
}
