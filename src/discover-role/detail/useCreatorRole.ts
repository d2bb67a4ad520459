import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { checkIsLoggedIn } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import type { Contact } from '@/model';
import {
  cacheBotState,
  convertBotDetailToClient,
  convertContactToClient,
  convertContactToServer,
  getBot,
  pickBotState,
  type BotRecord,
} from '@/roles';
import { findCreatorBotInListCache } from './findCreatorBotInListCache';

/**
 * Fetches the bot of a published role. Resolves to null if the bot is deleted or cannot be loaded,
 * because the page shows the same text in both cases. Never rejects: after an error, React Query
 * would return an older record of the role as if it had just been loaded.
 */
async function fetchPublishedBot(botId: string): Promise<BotRecord | null> {
  const signal = getSessionSignal();
  const bot = await getBot(botId).catch(() => null);
  // After a sign-out, the cache belongs to the next user, so do not store the role there.
  if (!bot?.id || signal.aborted) return null;
  cacheBotState(botId, pickBotState(convertBotDetailToClient(bot)));
  return bot;
}

const getPublishedRoleQueryOptions = (botId?: string) => ({
  queryKey: [queryKeys.creatorRoleDetail, botId],
  queryFn: () => fetchPublishedBot(botId ?? ''),
  retry: false,
});

/**
 * Whether to load the role again when the app returns to the foreground or the network returns.
 * False if the role is already shown, because a failed request would remove it from the screen.
 */
const shouldReloadRole = ({ state }: { state: { data?: BotRecord | null } }): boolean =>
  !state.data;

/** A published role. Only a record with the source `latest` may change the user's own roles. */
export interface CreatorRole {
  bot: BotRecord;
  /** `bot`, converted to the app's own format. */
  role: Contact;
  /**
   * - `latest`: loaded from the server, or saved by the editor, since the page was opened
   * - `earlierVisit`: loaded before the page was opened, and perhaps outdated
   * - `list`: from a cached list, which may be outdated and may leave out images
   * - `deletedCopy`: rebuilt from the user's copy, because the server has deleted the role
   */
  source: 'latest' | 'earlierVisit' | 'list' | 'deletedCopy';
}

const createCreatorRoleFromServer = (
  bot: BotRecord,
  source: 'latest' | 'earlierVisit',
): CreatorRole => ({
  bot,
  role: convertBotDetailToClient(bot),
  source,
});

/**
 * Converts a role from a cached list, which may leave out images. Do not use
 * `convertBotDetailToClient` here, because it would treat missing images as deleted.
 */
const createCreatorRoleFromList = (bot: BotRecord): CreatorRole => ({
  bot,
  role: convertContactToClient(bot),
  source: 'list',
});

function createCreatorRoleFromDeletedCopy(userCopy: Contact, id: string): CreatorRole {
  const bot: BotRecord = { ...convertContactToServer(userCopy), id, clientBotId: userCopy.id };
  return { bot, role: convertContactToClient(bot), source: 'deletedCopy' };
}

/**
 * Waits for the response to a running request for a published role. Never rejects. Resolves to
 * `undefined` if no request is running, or if the request fails.
 */
export async function waitForCreatorRole(botId: string): Promise<CreatorRole | undefined> {
  const query = getPublishedRoleQueryOptions(botId);
  if (queryClient.getQueryState(query.queryKey)?.fetchStatus !== 'fetching') return undefined;
  const bot = await queryClient.fetchQuery(query).catch(() => null);
  return bot ? createCreatorRoleFromServer(bot, 'latest') : undefined;
}

/**
 * Loads a published role. Until the response arrives, returns the role's record from a cached list.
 * If the role cannot be loaded, `creatorRole` is undefined, and `refetch` tries again. `routeMatch`
 * is the same role in the user's own list, found by the ids in the page's route.
 */
export function useCreatorRole(
  botId: string | undefined,
  routeMatch: Contact | undefined,
): { creatorRole?: CreatorRole; isFetching: boolean; refetch: () => unknown } {
  const isDeleted = !!routeMatch?.sourceDeleted;
  const isEnabled = !!botId && !isDeleted && checkIsLoggedIn();
  const { data, isPlaceholderData, isFetching, isFetchedAfterMount, refetch } = useQuery({
    ...getPublishedRoleQueryOptions(botId),
    placeholderData: () => (isEnabled ? findCreatorBotInListCache(botId) : undefined),
    enabled: isEnabled,
    refetchOnWindowFocus: shouldReloadRole,
    refetchOnReconnect: shouldReloadRole,
  });

  const creatorRole = useMemo((): CreatorRole | undefined => {
    if (data) {
      if (isPlaceholderData) return createCreatorRoleFromList(data);
      // `isFetchedAfterMount` is true after a response from the server, and after the editor has
      // stored a saved role in the cache. In both cases, the record is the latest version.
      return createCreatorRoleFromServer(data, isFetchedAfterMount ? 'latest' : 'earlierVisit');
    }
    return isDeleted && botId ? createCreatorRoleFromDeletedCopy(routeMatch, botId) : undefined;
  }, [data, isPlaceholderData, isFetchedAfterMount, isDeleted, routeMatch, botId]);

  return { creatorRole, isFetching, refetch };
}
