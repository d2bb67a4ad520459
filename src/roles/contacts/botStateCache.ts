import { queryClient, queryKeys } from '@/core/query';
import type { Contact } from '@/model';
import { pickBotMediaFields, pickBotRuntimeFields, resolveBotDetailId } from './sourceBot';

/*
 * The latest known state and images of bots, in the query cache. `useRoleRefresh` fetches them. Other
 * screens that receive a bot's record also store its state here, so that the role's page needs no
 * request.
 */

/**
 * The images of a role, and the fields that the server sets, such as the review status. Also
 * contains `sourceDeleted` if the server has deleted the role. Do not rely on other fields.
 */
export type RoleReviewStatusAndImages = Partial<Contact>;

export const getBotDetailQueryKey = (botId?: string) => [queryKeys.botDetail, botId];

export const pickRoleReviewStatusAndImages = (
  bot: Partial<Contact>,
): RoleReviewStatusAndImages => ({
  ...pickBotRuntimeFields(bot),
  ...pickBotMediaFields(bot),
});

/** Returns a bot's state without a request. Returns an empty object if the state is unknown. */
export function readCachedRoleReviewStatusAndImages(botId?: string): RoleReviewStatusAndImages {
  if (!botId) return {};
  return (
    queryClient.getQueryData<RoleReviewStatusAndImages | null>(getBotDetailQueryKey(botId)) ?? {}
  );
}

/**
 * Adds the cached fields that the server sets, such as the review status. For a copied role, the
 * fields of the copy take precedence over those of the original.
 */
export const addCachedReviewStatus = (role: Contact): Contact => ({
  ...role,
  ...pickBotRuntimeFields(readCachedRoleReviewStatusAndImages(resolveBotDetailId(role))),
  ...pickBotRuntimeFields(readCachedRoleReviewStatusAndImages(role.serverId)),
});

export function cacheRoleReviewStatusAndImages(
  botId: string,
  state: RoleReviewStatusAndImages,
): void {
  queryClient.setQueryData(getBotDetailQueryKey(botId), state);
}
