import { router } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { getContacts } from '@/core/state';
import { toast } from '@/platform/toast';
import { useOpenScreenOnce, useScreenTaskStarter } from '@/ui/kit';
import { findContactByBotId, findContactByBotOrTemplateId } from './findContact';
import { prepareRoleForEditor } from './prepareRoleForEditor';
import type { PublishedRole } from './publishedRole';
import { loadLatestPublishedRole } from './usePublishedRole';

const ROLE_LOADING_TOAST = { id: 'edit-role' };

interface OpenRoleEditorOptions {
  botId?: string;
  publishedRole?: PublishedRole;
}

/**
 * Returns a function that opens the editor with the published role. Shows a toast instead if the
 * role is deleted, or is being reviewed and cannot be changed.
 */
export function useOpenRoleEditor({ botId, publishedRole }: OpenRoleEditorOptions): () => void {
  const { t } = useTranslation();
  const begin = useScreenTaskStarter();
  const openScreenOnce = useOpenScreenOnce();

  /** Opens the editor, or shows why the role cannot be edited. */
  const openEditor = (role?: PublishedRole) => {
    const preparation = prepareRoleForEditor(botId, role);
    if (preparation.kind === 'inReview') {
      toast(t('该角色正在审核中，无法修改'), { id: 'role-edit-blocked' });
      return;
    }
    if (preparation.kind === 'notLoaded') {
      toast.error(t('请稍后重试'));
      return;
    }
    const { roleId, creationMode } = preparation;
    openScreenOnce(() =>
      router.push({ pathname: '/chat/roleEditor', params: { id: roleId, creationMode } }),
    );
  };

  /**
   * Loads the latest version of the role, because the version on the page may be outdated. Then
   * opens the editor.
   */
  const loadRoleAndOpenEditor = async (id: string) => {
    const { isStillCurrent } = begin();
    toast.loading(t('加载中...'), ROLE_LOADING_TOAST);
    const latestRole = await loadLatestPublishedRole(id).finally(() =>
      toast.dismiss(ROLE_LOADING_TOAST.id),
    );
    // If loading has failed, `openEditor` shows a toast instead of the editor. Pass the older
    // `publishedRole`, so that the toast can say if the role is in review.
    if (isStillCurrent()) openEditor(latestRole ?? publishedRole);
  };

  return () => {
    const ownRole = findContactByBotId(getContacts(), botId);
    const ownRoleOrCopy = findContactByBotOrTemplateId(getContacts(), { botId });
    if (ownRole?.sourceDeleted || ownRoleOrCopy?.sourceDeleted) {
      toast(t('该角色已删除'), { id: 'role-deleted' });
      return;
    }
    // The editor can open a role from the user's own list, or the latest published version. Without
    // a `botId`, that version cannot be loaded, and `openEditor` shows an error toast.
    const canOpenNow = ownRole || publishedRole?.source === 'latest';
    if (canOpenNow || !botId) openEditor(publishedRole);
    else void loadRoleAndOpenEditor(botId);
  };
}
