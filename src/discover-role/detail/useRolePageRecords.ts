import { contactsAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';
import { toEditorMode, type EditorMode } from '@/roles';
import { findContactByBotId, findContactByRouteIds, findContactToChatWith } from './findContact';
import type { RolePageStatus } from './RoleLoadingPage';
import type { PublishedRole } from './publishedRole';
import { usePublishedRole } from './usePublishedRole';

/**
 * The records that the page of a published role needs: the role itself, and the same role in the
 * user's own list. For most users, that list contains a copy of the role, or nothing. For the
 * role's creator, the list contains the role itself, and perhaps also a copy to chat with.
 */
export interface RolePageRecords {
  /** Missing until the role is loaded from the server or a cached list. */
  publishedRole?: PublishedRole;
  /**
   * The role in the user's list that has the ids in the page's route. Known before the published
   * role is loaded.
   */
  roleFromRoute?: Contact;
  /** The role in the user's list whose chat the page's button opens, usually a copy. */
  chatRole?: Contact;
  /** The published role itself in the list of its creator. Missing for all other users. */
  ownRole?: Contact;
  mode: EditorMode;
}

interface LoadedRolePageRecords extends RolePageRecords {
  status: RolePageStatus;
  /**
   * Whether a request is running. In the meantime, the page may show an older version of the role.
   */
  isFetching: boolean;
  refetch: () => unknown;
}

/** Loads a published role, and finds the same role in the user's own list. */
export function useRolePageRecords(route: {
  botId?: string;
  templateId?: string;
}): LoadedRolePageRecords {
  const contacts = useAtomValue(contactsAtom);
  const roleFromRoute = findContactByRouteIds(contacts, route);
  const { publishedRole, isFetching, refetch } = usePublishedRole(route.botId, roleFromRoute);
  const statusWithoutRole = isFetching ? 'loading' : 'unavailable';
  return {
    publishedRole,
    roleFromRoute,
    chatRole: findContactToChatWith(contacts, route, publishedRole?.bot),
    ownRole: findContactByBotId(contacts, route.botId),
    mode: toEditorMode({ remoteMode: publishedRole?.role.creationMode }),
    status: publishedRole || roleFromRoute ? 'ready' : statusWithoutRole,
    isFetching,
    refetch,
  };
}
