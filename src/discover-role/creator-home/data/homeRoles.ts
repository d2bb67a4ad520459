import type { InfiniteData } from '@tanstack/react-query';
import type { Contact } from '@/model';
import { convertContactToClient, type BotRecord } from '@/roles/contacts';
import type { CreatorBotPage } from '@/roles/creators';

export interface CreatorHomeRole extends Contact {
  /** The total number of chat rounds (a message and its reply) across all users. */
  chatRoundCount?: number;
  /** False if the creator has hidden the role. */
  isPublic?: boolean;
}

/** The cached list of a creator's roles, page by page. */
type CachedBotPages = InfiniteData<CreatorBotPage, string>;

function toCreatorHomeRole(bot: BotRecord): CreatorHomeRole {
  const { chatRoundCount, isPublic } = bot;
  const role: CreatorHomeRole = convertContactToClient(bot);
  // The server's record is not validated, so ignore values of the wrong type.
  if (typeof chatRoundCount === 'number' && Number.isFinite(chatRoundCount)) {
    role.chatRoundCount = Math.max(0, Math.floor(chatRoundCount));
  }
  if (typeof isPublic === 'boolean') role.isPublic = isPublic;
  return role;
}

export const mapCreatorBotsToHomeRoles = (bots: BotRecord[] = []): CreatorHomeRole[] =>
  bots.map(toCreatorHomeRole);

export const flattenCreatorBotPages = (pages: CreatorBotPage[] = []): CreatorHomeRole[] =>
  pages.flatMap(({ bots }) => mapCreatorBotsToHomeRoles(bots));

/** Removes all pages except the first, so that the next refetch requests only the first page. */
export function keepFirstCreatorBotPage(data?: CachedBotPages): CachedBotPages | undefined {
  const first = data?.pages[0];
  return first ? { pages: [first], pageParams: [data.pageParams[0] ?? ''] } : data;
}
