import { contactsAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';
import { findContactByBotOrTemplateId, findContactToChatWith } from './findContact';
import type { RolePageStatus } from './RoleLoadingPage';
import type { PublishedRole } from './publishedRole';
import { usePublishedRole } from './usePublishedRole';

interface RolePageData {
  /** "ready" as soon as `publishedRole` or `chatRole` is known, because the page can show either. */
  status: RolePageStatus;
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

/** Loads a published role, and finds the same role in the user's own list. */
export function useRolePageData(route: { botId?: string; templateId?: string }): RolePageData {
  const contacts = useAtomValue(contactsAtom);
  // Search by the ids in the route first, because the published role is not loaded yet.
  const roleFromRoute = findContactByBotOrTemplateId(contacts, route);
  const { publishedRole, isFetching, retry } = usePublishedRole(
    route.botId,
    roleFromRoute?.sourceDeleted ? roleFromRoute : undefined,
  );
  const chatRole = findContactToChatWith(contacts, route, publishedRole?.bot);
  const statusWithoutRole = isFetching ? 'loading' : 'unavailable';
  return {
    status: publishedRole || chatRole ? 'ready' : statusWithoutRole,
    publishedRole,
    chatRole,
    isFetching,
    retry,
  };
}
