import { contactsAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';
import { toEditorMode, type EditorMode } from '@/roles';
import {
  findContactByBotId,
  findContactByBotOrTemplateId,
  findContactToChatWith,
} from './findContact';
import type { RolePageStatus } from './RoleLoadingPage';
import type { PublishedRole } from './publishedRole';
import { usePublishedRole } from './usePublishedRole';

/**
 * The data for the page of a published role: the role itself, and the matching roles in the user's
 * own list, such as the copy that the user chats with.
 */
export interface RolePageData {
  /** Undefined until the role is loaded. */
  publishedRole?: PublishedRole;
  /**
   * The role in the user's own list that the page's URL refers to. Available before the published
   * role is loaded.
   */
  roleFromRoute?: Contact;
  /**
   * The role whose chat opens when the user presses the chat button. Usually, this is the user's
   * copy of the published role.
   */
  chatRole?: Contact;
  /**
   * The user's own record of the published role. Undefined if another user has created the role.
   */
  ownRole?: Contact;
  mode: EditorMode;
}

interface RolePageDataWithLoadingStatus extends RolePageData {
  status: RolePageStatus;
  /**
   * Whether a request is running. In the meantime, the page may show an older version of the role.
   */
  isFetching: boolean;
  refetch: () => unknown;
}

/** Loads a published role, and finds the same role in the user's own list. */
export function useRolePageData(route: {
  botId?: string;
  templateId?: string;
}): RolePageDataWithLoadingStatus {
  const contacts = useAtomValue(contactsAtom);
  const roleFromRoute = findContactByBotOrTemplateId(contacts, route);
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
