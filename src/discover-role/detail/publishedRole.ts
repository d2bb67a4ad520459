import type { Contact } from '@/model';
import {
  convertBotDetailToClient,
  convertContactToClient,
  convertContactToServer,
  type BotRecord,
} from '@/roles';

/**
 * A published role, and where its data comes from. Copy only data from the source `latest` to the
 * user's own roles, because other data may be outdated.
 */
export interface PublishedRole {
  bot: BotRecord;
  /** The role in the app's format, converted from the server's record `bot`. */
  role: Contact;
  /**
   * - `latest`: loaded from the server, or saved by the editor, since the page was opened
   * - `cache`: from an earlier request
   * - `list`: from a cached list, which may leave out images
   * - `deletedCopy`: rebuilt from the user's copy, because the server has deleted the role
   */
  source: 'latest' | 'cache' | 'list' | 'deletedCopy';
}

export const getPublishedRoleFromServerRecord = (
  bot: BotRecord,
  source: 'latest' | 'cache',
): PublishedRole => ({ bot, role: convertBotDetailToClient(bot), source });

/**
 * Converts a role from a cached list, which may leave out images. Do not use
 * `convertBotDetailToClient` here, because it would treat missing images as deleted.
 */
export const getPublishedRoleFromCachedRecord = (bot: BotRecord): PublishedRole => ({
  bot,
  role: convertContactToClient(bot),
  source: 'list',
});

/**
 * Rebuilds a deleted role from the user's copy. The copy is converted to the server's format and
 * back, which removes everything that belongs only to the copy, such as its chat and memories.
 */
export function convertContactToPublishedRole(contact: Contact, botId: string): PublishedRole {
  const bot = { ...convertContactToServer(contact), id: botId, clientBotId: contact.id };
  return { bot, role: convertContactToClient(bot), source: 'deletedCopy' };
}
