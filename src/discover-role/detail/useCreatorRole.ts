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

/** Nothing when the bot is gone or cannot be read; the API client tells the user why. */
async function readBot(botId: string): Promise<BotRecord | null> {
  const signal = getSessionSignal();
  const bot = await getBot(botId).catch(() => null);
  // The next user has a cache of their own.
  if (!bot?.id || signal.aborted) return null;
  const role = convertBotDetailToClient(bot);
  queryClient.setQueryData([queryKeys.botDetail, botId], {
    ...pickBotRuntimeFields(role),
    ...pickBotMediaFields(role),
  });
  return bot;
}

const roleQuery = (botId?: string) => ({
  queryKey: [queryKeys.creatorRoleDetail, botId],
  queryFn: () => readBot(botId ?? ''),
  retry: false,
});

/** A page that somebody reads is not read again: a failure would take it away. */
const isMissing = ({ state }: { state: { data?: BotRecord | null } }): boolean => !state.data;

/** A copy remembers its source after that has been deleted. */
const restoreBot = (copy: Contact, id: string): BotRecord => ({
  ...convertContactToServer(copy),
  id,
  clientBotId: copy.id,
});

export interface CreatorRole {
  bot: BotRecord;
  /** The same record as the app has it. */
  role: Contact;
  /** It has come from the server, or from the editor, since the page was opened. */
  isFresh: boolean;
}

/** What the request on its way brings. Nothing when none is. */
export async function awaitCreatorRole(botId: string): Promise<CreatorRole | undefined> {
  const query = roleQuery(botId);
  if (queryClient.getQueryState(query.queryKey)?.fetchStatus !== 'fetching') return undefined;
  const bot = await queryClient.fetchQuery(query).catch(() => null);
  return bot ? { bot, role: convertBotDetailToClient(bot), isFresh: true } : undefined;
}

/** A published role: as a list knows it at first, then as the server has it now. */
export function useCreatorRole(
  botId: string | undefined,
  routeMatch: Contact | undefined,
): { creatorRole?: CreatorRole; isFetching: boolean; refetch: () => unknown } {
  const isDeleted = !!routeMatch?.sourceDeleted;
  const isAsked = !!botId && !isDeleted && checkIsLoggedIn();
  const { data, isPlaceholderData, isFetching, isFetchedAfterMount, refetch } = useQuery({
    ...roleQuery(botId),
    placeholderData: () => (isAsked ? findCreatorBotInListCache(botId) : undefined),
    enabled: isAsked,
    refetchOnWindowFocus: isMissing,
    refetchOnReconnect: isMissing,
  });

  const creatorRole = useMemo((): CreatorRole | undefined => {
    const isFresh = isFetchedAfterMount && !isPlaceholderData;
    if (data) {
      const toRole = isPlaceholderData ? convertContactToClient : convertBotDetailToClient;
      return { bot: data, role: toRole(data), isFresh };
    }
    if (!isDeleted || !routeMatch || !botId) return undefined;
    const bot = restoreBot(routeMatch, botId);
    return { bot, role: convertContactToClient(bot), isFresh: false };
  }, [data, isPlaceholderData, isFetchedAfterMount, isDeleted, routeMatch, botId]);

  return { creatorRole, isFetching, refetch };
}
