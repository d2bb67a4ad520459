import { contactsAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';
import { findContactByBotOrTemplateId, findContactToChatWith } from './findContact';
import type { PublishedRole } from './publishedRole';
import { usePublishedRole } from './usePublishedRole';

interface RolePageData {
  /**
   * The role as its creator has published it. Undefined until the role is loaded, or if it cannot
   * be loaded.
   */
  publishedRole?: PublishedRole;
  /**
   * The same role in the user's own list. The chat button opens its chat. Undefined if the user has
   * not added the role.
   */
  chatRole?: Contact;
  /**
   * Whether a request is running. During the request, the page may show an older version of the
   * role.
   */
  isFetching: boolean;
  retry: () => void;
}

/**
 * Loads a published role, and finds the same role in the user's own list. The page can show either
 * of the two.
 */
export function useRolePageData(route: { botId?: string; templateId?: string }): RolePageData {
  const contacts = useAtomValue(contactsAtom);
  // Search by the ids in the route first, because the published role is not loaded yet.
  const roleFromRoute = findContactByBotOrTemplateId(contacts, route);
  const copyOfDeletedRole = roleFromRoute?.sourceDeleted ? roleFromRoute : undefined;
  const { publishedRole, isFetching, retry } = usePublishedRole(route.botId, copyOfDeletedRole);
  const chatRole = findContactToChatWith(contacts, route, publishedRole?.bot);
  return { publishedRole, chatRole, isFetching, retry };
}
