import { router } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { getServerTime } from '@/core/api/serverTime';
import { getContacts, setContacts, updateRole } from '@/core/state';
import type { Contact } from '@/model';
import { createId } from '@/platform/ids';
import { toast } from '@/platform/toast';
import {
  cacheBotState,
  getContactDefaultValues,
  isRoleEditBlocked,
  pickBotRuntimeFields,
  readCachedBotState,
  toEditorMode,
  type EditorMode,
} from '@/roles';
import { useOpenScreenOnce, useScreenTaskStarter } from '@/ui/kit';
import { findContactByBotId } from './findUserRole';
import { waitForCreatorRole, type CreatorRole } from './useCreatorRole';

/**
 * Adds a published role to the list of its creator. If the list already contains the role, replaces
 * its record.
 */
function addOwnRoleToList({ bot, role }: CreatorRole, creationMode: EditorMode): Contact {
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
 * version from the server, or returns `undefined` if this version is not loaded yet. Ignores copies
 * with which the creator chats, because they are separate roles.
 */
export function resolveEditableContact({
  botId,
  creatorRole,
  mode,
}: {
  botId?: string;
  creatorRole?: CreatorRole;
  mode: EditorMode;
}): Contact | undefined {
  const ownRole = findContactByBotId(getContacts(), creatorRole?.bot.id ?? botId);
  if (ownRole || creatorRole?.source !== 'latest') return ownRole;
  return addOwnRoleToList(creatorRole, mode);
}

/**
 * Stores the review status of a role in the user's list and in the cached records that other pages
 * show.
 */
function storeReviewFields(
  contact: Contact,
  reviewStatus: Partial<Contact>,
  botIds: (string | undefined)[],
): void {
  updateRole(contact.id, reviewStatus);
  for (const id of new Set([...botIds, contact.templateId, contact.serverId])) {
    if (id) cacheBotState(id, { ...readCachedBotState(id), ...reviewStatus });
  }
}

/**
 * Returns whether the role is in review, and whether the user may edit it. Uses the cached state if
 * there is one, because the editor updates it after a save. Otherwise, uses the record on the page.
 */
function getReviewFields(ownRole?: Contact, creatorRole?: CreatorRole): Partial<Contact> {
  const cachedState = readCachedBotState(ownRole?.serverId ?? creatorRole?.bot.id);
  return pickBotRuntimeFields({ ...creatorRole?.role, ...cachedState });
}

const ROLE_LOADING_TOAST = { id: 'edit-role' };

interface EditRoleOptions {
  botId?: string;
  /** The same role in the user's own list, found by the ids in the page's route. */
  routeMatch?: Contact;
  /** The published role as the page shows it. */
  creatorRole?: CreatorRole;
}

/**
 * Returns a function that opens the editor with the published role. Shows a toast instead if the
 * role is deleted, or is being reviewed and cannot be changed.
 */
export function useEditRole({ botId, routeMatch, creatorRole }: EditRoleOptions): () => void {
  const { t } = useTranslation();
  const begin = useScreenTaskStarter();
  const leaveOnce = useOpenScreenOnce();

  /** Adds the role to the user's list if it is missing there, and opens the editor. */
  const openEditor = (publishedRole?: CreatorRole) => {
    const listedRole = findContactByBotId(getContacts(), botId);
    const reviewStatus = getReviewFields(listedRole, publishedRole);
    if (isRoleEditBlocked(reviewStatus)) {
      toast(t('该角色正在审核中，无法修改'), { id: 'role-edit-blocked' });
      return;
    }
    const creationMode = toEditorMode({ remoteMode: publishedRole?.role.creationMode });
    // The editor can only open roles from the user's list.
    const editableRole = resolveEditableContact({
      botId,
      creatorRole: publishedRole,
      mode: creationMode,
    });
    if (!editableRole) {
      // The role is not in the list, and could not be loaded from the server.
      toast.error(t('请稍后重试'));
      return;
    }
    if (publishedRole?.source === 'latest') {
      storeReviewFields(editableRole, reviewStatus, [botId, publishedRole.bot.id]);
    }
    router.push({ pathname: '/chat/roleEditor', params: { id: editableRole.id, creationMode } });
  };

  /**
   * Waits until the newest version of the role is loaded, because the version on the page may come
   * from an outdated list. Then opens the editor.
   */
  const openEditorWhenLoaded = async (id: string) => {
    const { isStillCurrent } = begin();
    toast.loading(t('加载中...'), ROLE_LOADING_TOAST);
    const latestRole = await waitForCreatorRole(id);
    toast.dismiss(ROLE_LOADING_TOAST.id);
    if (isStillCurrent()) leaveOnce(() => openEditor(latestRole ?? creatorRole));
  };

  return () => {
    const ownRole = findContactByBotId(getContacts(), botId);
    if (ownRole?.sourceDeleted || routeMatch?.sourceDeleted) {
      toast(t('该角色已删除'), { id: 'role-deleted' });
      return;
    }
    // The editor needs either the role in the user's own list, or the latest published version.
    const canOpenNow = ownRole || creatorRole?.source === 'latest';
    if (canOpenNow || !botId) openEditor(creatorRole);
    else void openEditorWhenLoaded(botId);
  };
}
