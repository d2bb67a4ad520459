import { getServerTime } from '@/core/api/serverTime';
import { getContacts, setContacts, updateRole } from '@/core/state';
import type { Contact } from '@/model';
import { createId } from '@/platform/ids';
import {
  cacheRoleReviewStatusAndImages,
  getContactDefaultValues,
  isRoleEditBlocked,
  pickBotRuntimeFields,
  readCachedRoleReviewStatusAndImages,
  toEditorMode,
  type RoleEditorMode,
} from '@/roles';
import { findContactByBotId } from './findContact';
import type { PublishedRole } from './publishedRole';

/**
 * Creates or updates the contact (the record on this device) of a role that the user has published.
 */
function addPublishedRoleToContacts(
  { bot, role }: PublishedRole,
  creationMode: RoleEditorMode,
): Contact {
  const existing = getContacts().find(({ id }) => id === bot.clientBotId);
  const base = existing ?? getContactDefaultValues();
  const contact: Contact = {
    ...base,
    ...role,
    // Keep the contact id that the server has stored for this role. With another id, the app would
    // not recognize the role at the next start.
    id: bot.clientBotId || createId(),
    serverId: bot.id,
    lastMessageTime: existing?.lastMessageTime ?? getServerTime(),
    creationMode,
  };
  if (existing) updateRole(existing.id, () => contact);
  else setContacts((contacts) => [contact, ...contacts]);
  return contact;
}

/**
 * Returns the contact (the record on this device) of a role that the user has published. If there
 * is no contact, creates it from the server's latest data, or returns undefined until that data is
 * loaded.
 */
export function resolveEditableContact({
  botId,
  publishedRole,
  mode,
}: {
  botId?: string;
  publishedRole?: PublishedRole;
  mode: RoleEditorMode;
}): Contact | undefined {
  const ownRole = findContactByBotId(getContacts(), publishedRole?.bot.id ?? botId);
  if (ownRole || publishedRole?.source !== 'latest') return ownRole;
  return addPublishedRoleToContacts(publishedRole, mode);
}

type RoleReviewStatusAndPermissions = ReturnType<typeof pickBotRuntimeFields>;

/**
 * Stores the review status and the permissions in two places: in the contact `ownRole`, and in the
 * query cache for other pages.
 */
function storeRoleReviewStatusAndPermissions(
  ownRole: Contact,
  statusAndPermissions: RoleReviewStatusAndPermissions,
  botIds: (string | undefined)[],
): void {
  updateRole(ownRole.id, statusAndPermissions);
  for (const id of new Set([...botIds, ownRole.templateId, ownRole.serverId])) {
    if (id)
      cacheRoleReviewStatusAndImages(id, {
        ...readCachedRoleReviewStatusAndImages(id),
        ...statusAndPermissions,
      });
  }
}

/**
 * Returns whether the role is in review, and whether the user may edit it. The cached state takes
 * precedence, because `publishedRole` may be older than the user's last change.
 */
function getRoleReviewStatusAndPermissions(
  ownRole?: Contact,
  publishedRole?: PublishedRole,
): RoleReviewStatusAndPermissions {
  const cachedState = readCachedRoleReviewStatusAndImages(
    ownRole?.serverId ?? publishedRole?.bot.id,
  );
  return pickBotRuntimeFields({ ...publishedRole?.role, ...cachedState });
}

type EditorPreparationResult =
  | { kind: 'ready'; roleId: string; creationMode: RoleEditorMode }
  /** The role is being reviewed, and cannot be changed. */
  | { kind: 'inReview' }
  /**
   * The role is neither in the user's list nor loaded from the server, so the editor cannot open
   * it.
   */
  | { kind: 'notLoaded' };

/**
 * Prepares a published role for the editor, which can only open roles from the user's list. Adds
 * the role to the list if it is missing there, and stores its latest review status.
 */
export function prepareRoleForEditor(
  botId: string | undefined,
  publishedRole: PublishedRole | undefined,
): EditorPreparationResult {
  const statusAndPermissions = getRoleReviewStatusAndPermissions(
    findContactByBotId(getContacts(), botId),
    publishedRole,
  );
  if (isRoleEditBlocked(statusAndPermissions)) return { kind: 'inReview' };
  const creationMode = toEditorMode({ remoteMode: publishedRole?.role.creationMode });
  const ownRole = resolveEditableContact({ botId, publishedRole, mode: creationMode });
  if (!ownRole) return { kind: 'notLoaded' };
  if (publishedRole?.source === 'latest') {
    storeRoleReviewStatusAndPermissions(ownRole, statusAndPermissions, [
      botId,
      publishedRole.bot.id,
    ]);
  }
  return { kind: 'ready', roleId: ownRole.id, creationMode };
}
