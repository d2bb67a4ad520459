import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { checkIsLoggedIn } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import type { Contact } from '@/model';
import {
  convertBotDetailToClient,
  convertContactToClient,
  convertContactToServer,
  getBot,
  pickBotMediaFields,
  pickBotRuntimeFields,
  type BotRecord,
} from '@/roles';
import { findCreatorBotInListCache } from './findCreatorBotInListCache';

/** Resolves to null if the bot is deleted or cannot be loaded. The API client shows the reason. */
async function fetchBotAndCacheState(botId: string): Promise<BotRecord | null> {
  const signal = getSessionSignal();
  const bot = await getBot(botId).catch(() => null);
  // After a sign-out, the cache belongs to the next user, so do not store the role there.
  if (!bot?.id || signal.aborted) return null;
  const role = convertBotDetailToClient(bot);
  queryClient.setQueryData([queryKeys.botDetail, botId], {
    ...pickBotRuntimeFields(role),
    ...pickBotMediaFields(role),
  });
  return bot;
}

const createRoleQuery = (botId?: string) => ({
  queryKey: [queryKeys.creatorRoleDetail, botId],
  queryFn: () => fetchBotAndCacheState(botId ?? ''),
  retry: false,
});

/**
 * Whether to load the role again automatically. False once the role is shown, because a failed
 * request would remove the role from the screen.
 */
const shouldReloadRole = ({ state }: { state: { data?: BotRecord | null } }): boolean =>
  !state.data;

/** Rebuilds the record of a deleted bot from the user's copy. */
const rebuildDeletedBot = (userCopy: Contact, id: string): BotRecord => ({
  ...convertContactToServer(userCopy),
  id,
  clientBotId: userCopy.id,
});

export interface CreatorRole {
  bot: BotRecord;
  /** The same role, converted to the app's own format. */
  role: Contact;
  /**
   * Whether the record was loaded from the server or saved by the editor since the page was opened.
   */
  isFresh: boolean;
}

/**
 * Waits for the request in flight that loads a published role. Never rejects. Resolves to
 * `undefined` if there is no such request, or if it fails.
 */
export async function waitForCreatorRole(botId: string): Promise<CreatorRole | undefined> {
  const query = createRoleQuery(botId);
  if (queryClient.getQueryState(query.queryKey)?.fetchStatus !== 'fetching') return undefined;
  const bot = await queryClient.fetchQuery(query).catch(() => null);
  return bot ? { bot, role: convertBotDetailToClient(bot), isFresh: true } : undefined;
}

/**
 * Loads a published role. Until the response arrives, returns the role's record from a cached list.
 */
export function useCreatorRole(
  botId: string | undefined,
  routeMatch: Contact | undefined,
): { creatorRole?: CreatorRole; isFetching: boolean; refetch: () => unknown } {
  const isDeleted = !!routeMatch?.sourceDeleted;
  const isEnabled = !!botId && !isDeleted && checkIsLoggedIn();
  const { data, isPlaceholderData, isFetching, isFetchedAfterMount, refetch } = useQuery({
    ...createRoleQuery(botId),
    placeholderData: () => (isEnabled ? findCreatorBotInListCache(botId) : undefined),
    enabled: isEnabled,
    refetchOnWindowFocus: shouldReloadRole,
    refetchOnReconnect: shouldReloadRole,
  });

  const creatorRole = useMemo((): CreatorRole | undefined => {
    const isFresh = isFetchedAfterMount && !isPlaceholderData;
    if (data) {
      const toRole = isPlaceholderData ? convertContactToClient : convertBotDetailToClient;
      return { bot: data, role: toRole(data), isFresh };
    }
    if (!isDeleted || !routeMatch || !botId) return undefined;
    const bot = rebuildDeletedBot(routeMatch, botId);
    return { bot, role: convertContactToClient(bot), isFresh: false };
  }, [data, isPlaceholderData, isFetchedAfterMount, isDeleted, routeMatch, botId]);

  return { creatorRole, isFetching, refetch };
}
