import { queryClient, queryKeys } from '@/core/query';
import type { Contact } from '@/model';
import { pickBotMediaFields, pickBotRuntimeFields } from './sourceBot';

/*
 * The latest known state and images of bots, in the query cache. `useSyncRoleStatusAndImages` fetches them.
 * Other screens that receive a bot's record also store its state here, so that the role's page
 * needs no request.
 */

/** A bot's state, such as its review status, and its images. */
export type RoleStatusAndImages = Partial<Contact>;

export const getRoleStatusAndImagesQueryKey = (botId?: string) => [queryKeys.botDetail, botId];

export const pickRoleStatusAndImages = (bot: Partial<Contact>): RoleStatusAndImages => ({
  ...pickBotRuntimeFields(bot),
  ...pickBotMediaFields(bot),
});

/** Returns a bot's state without a request. Returns an empty object if the state is unknown. */
export function readCachedRoleStatusAndImages(botId?: string): RoleStatusAndImages {
  if (!botId) return {};
  return (
    queryClient.getQueryData<RoleStatusAndImages | null>(getRoleStatusAndImagesQueryKey(botId)) ??
    {}
  );
}

export function cacheRoleStatusAndImages(botId: string, state: RoleStatusAndImages): void {
  queryClient.setQueryData(getRoleStatusAndImagesQueryKey(botId), state);
}
