import { router } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { getServerTime } from '@/core/api/serverTime';
import { queryClient, queryKeys } from '@/core/query';
import { getContacts, setContacts, updateRole } from '@/core/state';
import type { Contact } from '@/model';
import { createId } from '@/platform/ids';
import { toast } from '@/platform/toast';
import {
  getContactDefaultValues,
  isRoleEditBlocked,
  pickBotRuntimeFields,
  toEditorMode,
  type EditorMode,
} from '@/roles';
import { useOpenScreenOnce, useScreenTask } from '@/ui/kit';
import { findContactByBotId } from './findUserRole';
import { waitForCreatorRole, type CreatorRole } from './useCreatorRole';

/** The published role that its creator wants to edit. */
interface EditableRole {
  botId?: string;
  routeMatch?: Contact;
  creatorRole?: CreatorRole;
}

/**
 * Returns the published role from its creator's own list. If the role is missing in the list, adds
 * it first, or returns `undefined` while the role has not been loaded from the server. Never
 * returns a copy that the creator chats with, because that is a separate role.
 */
export function resolveEditableContact({
  botId,
  creatorRole,
  mode,
}: Omit<EditableRole, 'routeMatch'> & { mode: EditorMode }): Contact | undefined {
  const ownRole = findContactByBotId(getContacts(), creatorRole?.bot.id ?? botId);
  if (ownRole || !creatorRole?.isFresh) return ownRole;

  const { bot, role } = creatorRole;
  const existing = getContacts().find(({ id }) => id === bot.clientBotId);
  const base = existing ?? getContactDefaultValues();
  const contact: Contact = {
    ...base,
    ...role,
    // When the app starts, it uses this id to match the creator's roles with those on the server.
    id: bot.clientBotId || createId(),
    serverId: bot.id,
    lastMessageTime: existing?.lastMessageTime ?? getServerTime(),
    creationMode: mode,
  };
  if (existing) updateRole(existing.id, () => contact);
  else setContacts((contacts) => [contact, ...contacts]);
  return contact;
}

/**
 * Stores the review status of a role in the user's list and in the cached records that other pages
 * show.
 */
function storeReviewStatus(
  contact: Contact,
  runtimeFields: Partial<Contact>,
  botIds: (string | undefined)[],
): void {
  updateRole(contact.id, runtimeFields);
  for (const id of new Set([...botIds, contact.templateId, contact.serverId])) {
    if (!id) continue;
    queryClient.setQueryData<Partial<Contact>>([queryKeys.botDetail, id], (cached) => ({
      ...cached,
      ...runtimeFields,
    }));
  }
}

const LOADING_TOAST = { id: 'edit-role' };

/**
 * Returns a function that opens the editor with the published role. Shows a toast instead if the
 * role is deleted, or is being reviewed and cannot be changed.
 */
export function useEditRole({ botId, routeMatch, creatorRole }: EditableRole): () => void {
  const { t } = useTranslation();
  const begin = useScreenTask();
  const leaveOnce = useOpenScreenOnce();

  const openEditor = (knownRole?: CreatorRole) => {
    const ownRole = findContactByBotId(getContacts(), botId);
    const latest = queryClient.getQueryData<Partial<Contact>>([
      queryKeys.botDetail,
      ownRole?.serverId ?? knownRole?.bot.id,
    ]);
    const runtimeFields = pickBotRuntimeFields({ ...knownRole?.role, ...latest });
    if (isRoleEditBlocked(runtimeFields)) {
      toast(t('该角色正在审核中，无法修改'), { id: 'role-edit-blocked' });
      return;
    }
    const mode = toEditorMode({ remoteMode: knownRole?.role.creationMode });
    const contact = resolveEditableContact({ botId, creatorRole: knownRole, mode });
    if (!contact) {
      toast.error(t('请稍后重试'));
      return;
    }
    if (knownRole?.isFresh) storeReviewStatus(contact, runtimeFields, [botId, knownRole.bot.id]);
    router.push({ pathname: '/chat/roleEditor', params: { id: contact.id, creationMode: mode } });
  };

  /**
   * Waits until the newest version of the role is loaded, because the version on the page may come
   * from an outdated list. Then opens the editor.
   */
  const openEditorWhenLoaded = async (id: string) => {
    const { isStillCurrent } = begin();
    toast.loading(t('加载中...'), LOADING_TOAST);
    const latestRole = await waitForCreatorRole(id);
    toast.dismiss(LOADING_TOAST.id);
    if (isStillCurrent()) leaveOnce(() => openEditor(latestRole ?? creatorRole));
  };

  return () => {
    const ownRole = findContactByBotId(getContacts(), botId);
    if (ownRole?.sourceDeleted || routeMatch?.sourceDeleted) {
      toast(t('该角色已删除'), { id: 'role-deleted' });
      return;
    }
    const isUpToDate = ownRole || creatorRole?.isFresh;
    if (isUpToDate || !botId) openEditor(creatorRole);
    else void openEditorWhenLoaded(botId);
  };
}
