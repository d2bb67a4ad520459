import type { InfiniteData } from '@tanstack/react-query';
import type { Contact } from '@/model';
import { convertContactToClient, type BotRecord } from '@/roles/contacts';
import type { CreatorBotPage } from '@/roles/creators';

/** A role as its creator's home shows it. */
export interface CreatorHomeRole extends Contact {
  /** How often people have talked with it. */
  chatRoundCount?: number;
  /** False while its creator hides it. */
  isPublic?: boolean;
}

/** The pages of a list, each beside the key with which it was asked for. */
type CreatorBotPages = InfiniteData<CreatorBotPage, string>;

function toHomeRole(bot: BotRecord): CreatorHomeRole {
  const { chatRoundCount, isPublic } = bot;
  return {
    ...convertContactToClient(bot),
    ...(Number.isFinite(chatRoundCount) && {
      chatRoundCount: Math.max(0, Math.floor(chatRoundCount!)),
    }),
    ...(typeof isPublic === 'boolean' && { isPublic }),
  };
}

export const mapCreatorBotsToHomeRoles = (bots: BotRecord[] = []): CreatorHomeRole[] =>
  bots.map(toHomeRole);

export const flattenCreatorBotPages = (pages: CreatorBotPage[] = []): CreatorHomeRole[] =>
  pages.flatMap(({ bots }) => mapCreatorBotsToHomeRoles(bots));

/** What is left of a list so that reading it again asks for its first page only. */
export function keepFirstCreatorBotPage(data?: CreatorBotPages): CreatorBotPages | undefined {
  const first = data?.pages[0];
  return first ? { pages: [first], pageParams: [data.pageParams[0] ?? ''] } : data;
}
