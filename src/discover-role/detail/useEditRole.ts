import { router } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { getServerTime } from '@/core/api/serverTime';
import { queryClient, queryKeys } from '@/core/query';
import { changeRole, getContacts, setContacts } from '@/core/state';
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
import { useLeaveOnce, useScreenWork } from '@/ui/kit';
import { findOwnContact } from './roleContacts';
import { awaitCreatorRole, type CreatorRole } from './useCreatorRole';

interface Editable {
  botId?: string;
  routeMatch?: Contact;
  creatorRole?: CreatorRole;
}

/**
 * The role in the creator's own list that stands for the published one; it is made when there is
 * none. A copy that the creator chats with is a role of its own, and never becomes the published one.
 */
export function resolveEditableContact({
  botId,
  creatorRole,
  mode,
}: Omit<Editable, 'routeMatch'> & { mode: EditorMode }): Contact | undefined {
  const own = findOwnContact(getContacts(), creatorRole?.bot.id ?? botId);
  if (own || !creatorRole?.isFresh) return own;

  const { bot, role } = creatorRole;
  const known = getContacts().find(({ id }) => id === bot.clientBotId);
  const contact: Contact = {
    ...(known ?? getContactDefaultValues()),
    ...role,
    // Start-up brings the creator's roles together by this id.
    id: bot.clientBotId || createId(),
    serverId: bot.id,
    lastMessageTime: known?.lastMessageTime ?? getServerTime(),
    creationMode: mode,
  };
  if (known) changeRole(known.id, () => contact);
  else setContacts((contacts) => [contact, ...contacts]);
  return contact;
}

/** Other pages of the role, too, show how it stands. */
function showStanding(contact: Contact, runtime: Partial<Contact>, ids: (string | undefined)[]) {
  changeRole(contact.id, runtime);
  for (const id of new Set([...ids, contact.templateId, contact.serverId])) {
    if (!id) continue;
    queryClient.setQueryData<Partial<Contact>>([queryKeys.botDetail, id], (known) => ({
      ...known,
      ...runtime,
    }));
  }
}

const READING_TOAST = { id: 'edit-role' };

/** Opens the editor on the published role itself, unless that is closed for now. */
export function useEditRole({ botId, routeMatch, creatorRole }: Editable): () => void {
  const { t } = useTranslation();
  const begin = useScreenWork();
  const leaveOnce = useLeaveOnce();

  const openEditor = (known?: CreatorRole) => {
    const own = findOwnContact(getContacts(), botId);
    const latest = queryClient.getQueryData<Partial<Contact>>([
      queryKeys.botDetail,
      own?.serverId ?? known?.bot.id,
    ]);
    const runtime = pickBotRuntimeFields({ ...known?.role, ...latest });
    if (isRoleEditBlocked(runtime)) {
      toast(t('该角色正在审核中，无法修改'), { id: 'role-edit-blocked' });
      return;
    }
    const mode = toEditorMode({ remoteMode: known?.role.creationMode });
    const contact = resolveEditableContact({ botId, creatorRole: known, mode });
    if (!contact) {
      toast.error(t('请稍后重试'));
      return;
    }
    if (known?.isFresh) showStanding(contact, runtime, [botId, known.bot.id]);
    router.push({ pathname: '/chat/roleEditor', params: { id: contact.id, creationMode: mode } });
  };

  return () => {
    const own = findOwnContact(getContacts(), botId);
    if (own?.sourceDeleted || routeMatch?.sourceDeleted) {
      toast(t('该角色已删除'), { id: 'role-deleted' });
      return;
    }
    if (own || creatorRole?.isFresh || !botId) {
      openEditor(creatorRole);
      return;
    }
    // The role is new to this device, and a list may have old words of it.
    const { isHere } = begin();
    toast.loading(t('加载中...'), READING_TOAST);
    void awaitCreatorRole(botId).then((latest) => {
      toast.dismiss(READING_TOAST.id);
      if (isHere()) leaveOnce(() => openEditor(latest ?? creatorRole));
    });
  };
}
