import { useQuery, type QueryState } from '@tanstack/react-query';
import { useMemo } from 'react';
import { checkIsLoggedIn } from '@/core/api';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import type { Contact } from '@/model';
import {
  cacheRoleReviewStatusAndImages,
  convertBotDetailToClient,
  getBot,
  isBotNotFoundError,
  pickRoleReviewStatusAndImages,
  type BotRecord,
} from '@/roles';
import { findCreatorBotInListCache } from './findCreatorBotInListCache';
import {
  convertContactToPublishedRole,
  getPublishedRoleFromCachedRecord,
  getPublishedRoleFromServerRecord,
  type PublishedRole,
} from './publishedRole';

/**
 * Fetches the bot of a published role. Resolves to null if the bot was deleted. Rejects after other
 * errors, so that the page keeps the role from an earlier request.
 */
async function fetchBotIfExists(botId: string): Promise<BotRecord | null> {
  try {
    // After a sign-out, the cache belongs to the next user, so do not store the role there.
    const bot = await rejectIfAborted(getSessionSignal(), getBot(botId));
    if (!bot?.id) return null;
    cacheRoleReviewStatusAndImages(
      botId,
      pickRoleReviewStatusAndImages(convertBotDetailToClient(bot)),
    );
    return bot;
  } catch (error) {
    if (isBotNotFoundError(error)) return null;
    throw error;
  }
}

const getPublishedRoleQueryOptions = (botId: string) => ({
  queryKey: [queryKeys.creatorRoleDetail, botId],
  queryFn: () => fetchBotIfExists(botId),
  retry: false,
  // A cached role may be outdated, so always fetch it again.
  staleTime: 0,
});

/**
 * Whether to fetch the role again when the app returns to the foreground or the network returns.
 * After a successful request, the page's text must not change while the user reads it.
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
  return bot ? getPublishedRoleFromServerRecord(bot, 'latest') : undefined;
}

interface PublishedRoleSources {
  /**
   * The server's record of the role, which may be cached. Null if the server has deleted the role,
   * and undefined if the role is not loaded yet.
   */
  bot?: BotRecord | null;
  /** Whether `bot` was loaded since the page was opened. */
  isLatest: boolean;
  copyOfDeletedRole?: Contact;
}

/**
 * Returns a role from the first source that contains it: the server's record, the user's copy of a
 * deleted role, or a cached list.
 */
function choosePublishedRole(
  botId: string,
  { bot, isLatest, copyOfDeletedRole }: PublishedRoleSources,
): PublishedRole | undefined {
  if (bot) return getPublishedRoleFromServerRecord(bot, isLatest ? 'latest' : 'cache');
  if (copyOfDeletedRole) return convertContactToPublishedRole(copyOfDeletedRole, botId);
  // The cached list may still contain a role that the server has deleted.
  if (bot === null) return undefined;
  const listedBot = findCreatorBotInListCache(botId);
  return listedBot && getPublishedRoleFromCachedRecord(listedBot);
}

/**
 * Loads a published role. Returns cached data, if there is any, until the server has sent the role.
 * If the server has deleted the role, pass the user's copy as `copyOfDeletedRole`.
 */
export function usePublishedRole(
  botId: string | undefined,
  copyOfDeletedRole: Contact | undefined,
): { publishedRole?: PublishedRole; isFetching: boolean; retry: () => void } {
  // The page does not re-render when the result of `checkIsLoggedIn` changes. That is fine, because
  // every sign-in remounts all screens.
  const canFetch = !!botId && !copyOfDeletedRole && checkIsLoggedIn();
  const {
    data: bot,
    isError,
    isFetching,
    isFetchedAfterMount,
    refetch,
  } = useQuery({
    ...getPublishedRoleQueryOptions(botId ?? ''),
    enabled: canFetch,
    refetchOnWindowFocus: shouldReloadRole,
    refetchOnReconnect: shouldReloadRole,
  });
  // `isFetchedAfterMount` is also true after a failed request, so check `isError`, too.
  const isLatest = isFetchedAfterMount && !isError;
  const publishedRole = useMemo(
    () => (botId ? choosePublishedRole(botId, { bot, isLatest, copyOfDeletedRole }) : undefined),
    [botId, bot, isLatest, copyOfDeletedRole],
  );
  const retry = () => {
    if (canFetch) void refetch();
  };
  return { publishedRole, isFetching, retry };
}
