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
 * is no contact, creates it from the server's latest data, or returns undefined if `publishedRole`
 * contains older data.
 */
export function resolveEditableContact({
  botId,
  publishedRole,
  mode,
}: {
  botId: string;
  publishedRole: PublishedRole;
  mode: RoleEditorMode;
}): Contact | undefined {
  const ownRole = findContactByBotId(getContacts(), publishedRole.bot.id ?? botId);
  if (ownRole || publishedRole.source !== 'latest') return ownRole;
  return addPublishedRoleToContacts(publishedRole, mode);
}

type RoleReviewStatusAndPermissions = ReturnType<typeof pickBotRuntimeFields>;

/**
 * Stores the review status and permissions in the contact `ownRole`, and in the query cache for
 * other pages.
 */
function storeRoleReviewStatusAndPermissions(
  ownRole: Contact,
  statusAndPermissions: RoleReviewStatusAndPermissions,
): void {
  updateRole(ownRole.id, statusAndPermissions);
  for (const botId of [ownRole.serverId, ownRole.templateId]) {
    if (!botId) continue;
    cacheRoleReviewStatusAndImages(botId, {
      ...readCachedRoleReviewStatusAndImages(botId),
      ...statusAndPermissions,
    });
  }
}

type EditorPreparationResult =
  | { kind: 'ready'; roleId: string; creationMode: RoleEditorMode }
  /** The role is being reviewed, and cannot be changed. */
  | { kind: 'inReview' }
  /** The role is not in the user's list, and only the latest version may be added to the list. */
  | { kind: 'outdated' };

/**
 * Prepares a published role for the editor, which can only open roles from the user's list. Adds
 * the role to the list if it is missing there, and stores its latest review status.
 */
export function prepareRoleForEditor(
  botId: string,
  publishedRole: PublishedRole,
): EditorPreparationResult {
  const { role, source } = publishedRole;
  // The cached state takes precedence, because `publishedRole` may be older than the user's last
  // change.
  const cachedState = readCachedRoleReviewStatusAndImages(botId);
  const statusAndPermissions = pickBotRuntimeFields({ ...role, ...cachedState });
  if (isRoleEditBlocked(statusAndPermissions)) return { kind: 'inReview' };
  const creationMode = toEditorMode({ remoteMode: role.creationMode });
  const ownRole = resolveEditableContact({ botId, publishedRole, mode: creationMode });
  if (!ownRole) return { kind: 'outdated' };
  if (source === 'latest') storeRoleReviewStatusAndPermissions(ownRole, statusAndPermissions);
  return { kind: 'ready', roleId: ownRole.id, creationMode };
}
