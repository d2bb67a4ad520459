import { contactsAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';
import { toEditorMode, type EditorMode } from '@/roles';
import { findContactByBotId, findContactByRouteIds, findContactToChatWith } from './findUserRole';
import type { RolePageStatus } from './LoadingPage';
import { useCreatorRole, type CreatorRole } from './useCreatorRole';
import { useUpdateOwnRole } from './useUpdateOwnRole';

/** The records that the page of a published role needs. */
export interface RolePageRecords {
  /** The published role. Missing until it is loaded from the server or a cached list. */
  creatorRole?: CreatorRole;
  /**
   * The same role in the user's own list, found by the ids in the page's route. Known before the
   * published role is loaded.
   */
  routeMatch?: Contact;
  /**
   * The user's own role whose chat the page's button opens, usually a copy of the published role.
   */
  linkedRole?: Contact;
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

/**
 * Loads a published role, and finds the same role in the user's own list. If the user is the role's
 * creator, also updates the role in that list.
 */
export function useRolePageRecords(route: {
  botId?: string;
  templateId?: string;
}): LoadedRolePageRecords {
  const contacts = useAtomValue(contactsAtom);
  const routeMatch = findContactByRouteIds(contacts, route);
  const { creatorRole, isFetching, refetch } = useCreatorRole(route.botId, routeMatch);
  const mode = toEditorMode({ remoteMode: creatorRole?.role.creationMode });
  const ownRole = findContactByBotId(contacts, route.botId);
  useUpdateOwnRole(ownRole, creatorRole, mode);

  const statusWithoutRole = isFetching ? 'loading' : 'unavailable';
  return {
    creatorRole,
    routeMatch,
    linkedRole: findContactToChatWith(contacts, route, creatorRole?.bot),
    mode,
    status: creatorRole || routeMatch ? 'ready' : statusWithoutRole,
    isFetching,
    refetch,
  };
}
