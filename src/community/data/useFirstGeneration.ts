import type { UseQueryResult } from '@tanstack/react-query';
import { useEffect, useRef, useState } from 'react';
import { queryClient } from '@/core/query';
import { communityKeys, communityPrefix, type CommunityInfo, type CommunityOwner } from '../api';
import { isBusy } from './orders';

interface Guard {
  roleId: string;
  /** After a failure: how old the news was that it followed. Only newer news is worth a new try. */
  readAt?: number;
}

const getReadAt = (owner: CommunityOwner) =>
  queryClient.getQueryState(communityKeys.info(communityPrefix(owner)))?.dataUpdatedAt;

/**
 * Fills a community that nobody has visited yet, and greets its visitor. `generate` answers whether
 * it has begun.
 */
export function useFirstGeneration(
  owner: CommunityOwner,
  info: UseQueryResult<CommunityInfo>,
  generate: (settings: CommunityInfo['settings'], isFree: boolean) => Promise<boolean>,
) {
  const [welcomeRoleId, setWelcomeRoleId] = useState<string | null>(null);
  const dismissed = useRef(new Set<string>());
  const guard = useRef<Guard | null>(null);

  const { data, isFetching, isError, dataUpdatedAt } = info;
  const { roleId, botId } = owner;

  function evaluate(): void {
    if (isFetching || isError || !roleId || !botId || data?.status !== 'UNINITIALIZED') return;
    const { settings, generationPricing } = data;
    const isFree = generationPricing?.postsFree?.canUseFreeNow === true;
    if (isFree && !dismissed.current.has(roleId)) setWelcomeRoleId(roleId);

    const held = guard.current?.roleId === roleId ? guard.current : undefined;
    if (isBusy(owner) || (held && (held.readAt ?? Infinity) >= dataUpdatedAt)) return;
    if (!isFree && !settings.autoRefreshBotPosts && !settings.autoRefreshNpcPosts) return;

    const own: Guard = { roleId };
    guard.current = own;
    void generate(settings, isFree).then((hasBegun) => {
      if (!hasBegun) own.readAt = getReadAt(owner);
    });
  }
  // eslint-disable-next-line react-hooks/exhaustive-deps -- Only news calls for it. The failure of a paid request is none, or it would run in a loop.
  useEffect(evaluate, [owner, data, isFetching, isError, dataUpdatedAt]);

  function dismissWelcome(dismissedId: string): void {
    dismissed.current.add(dismissedId);
    setWelcomeRoleId((shown) => (shown === dismissedId ? null : shown));
  }
  return { welcomeRoleId, dismissWelcome };
}
