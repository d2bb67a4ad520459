import { queryClient, queryKeys } from '@/core/query';
import type { Contact } from '@/model';
import { pickBotMediaFields, pickBotRuntimeFields } from './sourceBot';

/*
 * The latest known state and images of bots, in the query cache. `useSyncBotState` fetches them.
 * Other screens that receive a bot's record also store its state here, so that the role's page
 * needs no request.
 */

/** A bot's state, such as its review status, and its images. */
export type BotState = Partial<Contact>;

export const getBotStateQueryKey = (botId?: string) => [queryKeys.botDetail, botId];

export const pickBotState = (bot: Partial<Contact>): BotState => ({
  ...pickBotRuntimeFields(bot),
  ...pickBotMediaFields(bot),
});

/** Returns a bot's state without a request. Returns an empty object if the state is unknown. */
export function readCachedBotState(botId?: string): BotState {
  if (!botId) return {};
  return queryClient.getQueryData<BotState | null>(getBotStateQueryKey(botId)) ?? {};
}

export function cacheBotState(botId: string, state: BotState): void {
  queryClient.setQueryData(getBotStateQueryKey(botId), state);
}
