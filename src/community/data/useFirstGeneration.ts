import type { UseQueryResult } from '@tanstack/react-query';
import { useEffect, useRef, useState } from 'react';
import { queryClient } from '@/core/query';
import {
  communityKeys,
  getCommunityKeyPrefix,
  type CommunityInfo,
  type CommunityOwner,
} from '../api';
import { isBusy } from './orders';

/** An automatic attempt to generate the first posts of a role's community. */
interface Attempt {
  roleId: string;
  /**
   * A failed attempt is repeated only when the community's info has been loaded again after this
   * time, in milliseconds. `Infinity` while the attempt runs and after it has succeeded.
   */
  repeatAfter: number;
}

const getInfoLoadTime = (owner: CommunityOwner): number | undefined =>
  queryClient.getQueryState(communityKeys.info(getCommunityKeyPrefix(owner)))?.dataUpdatedAt;

/**
 * Generates the first posts when the user visits a community that has none, and welcomes the user
 * if these posts are free. `generate` rejects if the generation cannot start, and then shows the
 * reason itself.
 */
export function useFirstGeneration(
  owner: CommunityOwner,
  info: UseQueryResult<CommunityInfo>,
  generate: (settings: CommunityInfo['settings'], isFree: boolean) => Promise<void>,
) {
  const [welcomeRoleId, setWelcomeRoleId] = useState<string | null>(null);
  const dismissedRoleIds = useRef(new Set<string>());
  const lastAttempt = useRef<Attempt | null>(null);

  const { data, isFetching, isError, dataUpdatedAt } = info;
  const { roleId, botId } = owner;

  useEffect(() => {
    if (isFetching || isError || !roleId || !botId || data?.status !== 'UNINITIALIZED') return;
    const { settings, generationPricing } = data;
    const isFree = generationPricing?.postsFree?.canUseFreeNow === true;
    if (isFree && !dismissedRoleIds.current.has(roleId)) setWelcomeRoleId(roleId);

    const isAutomatic = settings.autoRefreshBotPosts || settings.autoRefreshNpcPosts;
    if (isBusy(owner) || (!isFree && !isAutomatic)) return;
    const previous = lastAttempt.current;
    const isRepeated = previous?.roleId === roleId;
    if (isRepeated && dataUpdatedAt <= previous.repeatAfter) return;

    const attempt: Attempt = { roleId, repeatAfter: Infinity };
    lastAttempt.current = attempt;
    generate(settings, isFree).catch(() => {
      attempt.repeatAfter = getInfoLoadTime(owner) ?? Infinity;
    });
    // eslint-disable-next-line react-hooks/exhaustive-deps -- Run only when the info has been loaded. Running after each render would repeat a failed, paid request in a loop.
  }, [owner, data, isFetching, isError, dataUpdatedAt]);

  function dismissWelcome(dismissedRoleId: string): void {
    dismissedRoleIds.current.add(dismissedRoleId);
    setWelcomeRoleId((shownRoleId) => (shownRoleId === dismissedRoleId ? null : shownRoleId));
  }
  return { welcomeRoleId, dismissWelcome };
}
