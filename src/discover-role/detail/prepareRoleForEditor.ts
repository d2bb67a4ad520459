import { getServerTime } from '@/core/api/serverTime';
import { getContacts, setContacts, updateRole } from '@/core/state';
import type { Contact } from '@/model';
import { createId } from '@/platform/ids';
import {
  cacheBotState,
  getContactDefaultValues,
  isRoleEditBlocked,
  pickBotRuntimeFields,
  readCachedBotState,
  toEditorMode,
  type EditorMode,
} from '@/roles';
import { findContactByBotId } from './findContact';
import type { PublishedRole } from './publishedRole';

/**
 * Adds a published role to the list of its creator. If the list already contains the role, replaces
 * its record.
 */
function addOwnRoleToContacts({ bot, role }: PublishedRole, creationMode: EditorMode): Contact {
  const existing = getContacts().find(({ id }) => id === bot.clientBotId);
  const base = existing ?? getContactDefaultValues();
  const contact: Contact = {
    ...base,
    ...role,
    // Keep the contact id from the server (`clientBotId`) if there is one. When the app starts, it
    // uses this id to match the records on the device with the records on the server.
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
 * Finds the published role in its creator's own list. If the list lacks the role, adds the latest
 * version from the server, or returns `undefined` if this version is not loaded yet. The creator
 * may also have a copy of the role to chat with, which is ignored.
 */
export function resolveEditableContact({
  botId,
  publishedRole,
  mode,
}: {
  botId?: string;
  publishedRole?: PublishedRole;
  mode: EditorMode;
}): Contact | undefined {
  const ownRole = findContactByBotId(getContacts(), publishedRole?.bot.id ?? botId);
  if (ownRole || publishedRole?.source !== 'latest') return ownRole;
  return addOwnRoleToContacts(publishedRole, mode);
}

/** The fields that say whether a role is in review, and whether the user may edit it. */
type ReviewFields = ReturnType<typeof pickBotRuntimeFields>;

/**
 * Stores the review status of a role in the user's list and in the cached records that other pages
 * show.
 */
function storeReviewFields(
  ownRole: Contact,
  reviewFields: ReviewFields,
  botIds: (string | undefined)[],
): void {
  updateRole(ownRole.id, reviewFields);
  for (const id of new Set([...botIds, ownRole.templateId, ownRole.serverId])) {
    if (id) cacheBotState(id, { ...readCachedBotState(id), ...reviewFields });
  }
}

/**
 * Returns whether the role is in review, and whether the user may edit it. Uses the cached state if
 * there is one, because the editor updates it after a save. Otherwise, uses the record on the page.
 */
function getReviewFields(ownRole?: Contact, publishedRole?: PublishedRole): ReviewFields {
  const cachedState = readCachedBotState(ownRole?.serverId ?? publishedRole?.bot.id);
  return pickBotRuntimeFields({ ...publishedRole?.role, ...cachedState });
}

type EditorPreparationResult =
  | { kind: 'ready'; roleId: string; creationMode: EditorMode }
  /** The role is being reviewed, and cannot be changed. */
  | { kind: 'inReview' }
  /** The role is not in the user's list, and its latest version is not loaded. */
  | { kind: 'notLoaded' };

/**
 * Prepares a published role for the editor, which can only open roles from the user's list. Adds
 * the role to the list if it is missing there, and stores its latest review status.
 */
export function prepareRoleForEditor(
  botId: string | undefined,
  publishedRole: PublishedRole | undefined,
): EditorPreparationResult {
  const reviewFields = getReviewFields(findContactByBotId(getContacts(), botId), publishedRole);
  if (isRoleEditBlocked(reviewFields)) return { kind: 'inReview' };
  const creationMode = toEditorMode({ remoteMode: publishedRole?.role.creationMode });
  const ownRole = resolveEditableContact({ botId, publishedRole, mode: creationMode });
  if (!ownRole) return { kind: 'notLoaded' };
  if (publishedRole?.source === 'latest') {
    storeReviewFields(ownRole, reviewFields, [botId, publishedRole.bot.id]);
  }
  return { kind: 'ready', roleId: ownRole.id, creationMode };
}
