import type { InfiniteData } from '@tanstack/react-query';
import { queryClient, queryKeys } from '@/core/query';
import type { BotRecord, CreatorBotPage } from '@/roles';

/** Finds a role in the cached lists of published roles, in all languages and categories. */
export function findCreatorBotInListCache(botId: string): BotRecord | undefined {
  const lists = queryClient.getQueriesData<InfiniteData<CreatorBotPage>>({
    queryKey: [queryKeys.creatorRoles],
  });
  for (const [, list] of lists) {
    for (const { bots } of list?.pages ?? []) {
      const bot = bots?.find(({ id }) => id === botId);
      if (bot) return bot;
    }
  }
  return undefined;
}
