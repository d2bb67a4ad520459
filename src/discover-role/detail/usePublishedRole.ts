import { useQuery, type QueryState } from '@tanstack/react-query';
import { useMemo } from 'react';
import { checkIsLoggedIn } from '@/core/api';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import type { Contact } from '@/model';
import {
  cacheRoleStatusAndImages,
  convertBotDetailToClient,
  getBot,
  isBotNotFoundError,
  pickRoleStatusAndImages,
  type BotRecord,
} from '@/roles';
import { findCreatorBotInListCache } from './findCreatorBotInListCache';
import {
  convertCachedBotToPublishedRole,
  convertFetchedBotToPublishedRole,
  rebuildDeletedRole,
  type PublishedRole,
} from './publishedRole';

/**
 * Fetches the bot of a published role. Resolves to null if the bot was deleted. Rejects after other
 * errors, so that the page keeps the role from an earlier request.
 */
async function fetchPublishedRoleRecord(botId: string): Promise<BotRecord | null> {
  try {
    // After a sign-out, the cache belongs to the next user, so do not store the role there.
    const bot = await rejectIfAborted(getSessionSignal(), getBot(botId));
    if (!bot?.id) return null;
    cacheRoleStatusAndImages(botId, pickRoleStatusAndImages(convertBotDetailToClient(bot)));
    return bot;
  } catch (error) {
    if (isBotNotFoundError(error)) return null;
    throw error;
  }
}

const getPublishedRoleQueryOptions = (botId?: string) => ({
  queryKey: [queryKeys.creatorRoleDetail, botId],
  queryFn: () => fetchPublishedRoleRecord(botId ?? ''),
  retry: false,
});

/**
 * Whether to repeat the request when the app returns to the foreground or the network returns. True
 * if no role is loaded or the last request has failed. Otherwise false, because the role must not
 * change while the user reads it.
 */
const shouldReloadRole = ({ state }: { state: QueryState<BotRecord | null> }): boolean =>
  !state.data || state.status === 'error';

/**
 * Loads the latest version of a published role. If a request is already running, waits for its
 * response. Never rejects. Resolves to `undefined` if the role is deleted or cannot be loaded.
 */
export async function loadLatestPublishedRole(botId: string): Promise<PublishedRole | undefined> {
  const bot = await queryClient
    .fetchQuery(getPublishedRoleQueryOptions(botId))
    .catch(() => undefined);
  return bot ? convertFetchedBotToPublishedRole(bot, 'latest') : undefined;
}

/**
 * Returns `latest` if the role was loaded since the page was opened. `isFetchedAfterMount` alone is
 * not enough, because it is also true after a failed request.
 */
const getPublishedRoleFreshness = (query: {
  isFetchedAfterMount: boolean;
  isError: boolean;
}): 'latest' | 'earlierVisit' =>
  query.isFetchedAfterMount && !query.isError ? 'latest' : 'earlierVisit';

/**
 * Loads a published role. Until the server responds, or if the request fails, returns a cached
 * copy, if there is one. If the user's own list says that the role was deleted, returns the data of
 * `roleFromRoute`, the copy in that list.
 */
export function usePublishedRole(
  botId: string | undefined,
  roleFromRoute: Contact | undefined,
): { publishedRole?: PublishedRole; isFetching: boolean; refetch: () => unknown } {
  const isDeleted = !!roleFromRoute?.sourceDeleted;
  const isEnabled = !!botId && !isDeleted && checkIsLoggedIn();
  const { data, isError, isFetching, isFetchedAfterMount, refetch } = useQuery({
    ...getPublishedRoleQueryOptions(botId),
    enabled: isEnabled,
    refetchOnWindowFocus: shouldReloadRole,
    refetchOnReconnect: shouldReloadRole,
  });

  const source = getPublishedRoleFreshness({ isFetchedAfterMount, isError });
  const publishedRole = useMemo((): PublishedRole | undefined => {
    if (data) return convertFetchedBotToPublishedRole(data, source);
    if (isDeleted && botId) return rebuildDeletedRole(roleFromRoute, botId);
    // `data` is null if the server has deleted the role. Only show the cached copy from a list
    // while `data` is undefined, because nothing is loaded yet.
    if (!isEnabled || data === null) return undefined;
    const listedBot = findCreatorBotInListCache(botId);
    return listedBot && convertCachedBotToPublishedRole(listedBot);
  }, [data, source, isDeleted, roleFromRoute, botId, isEnabled]);

  return { publishedRole, isFetching, refetch };
}
