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

/**
 * Returns a function that opens the editor with the published role. Shows a toast instead if the
 * role is deleted, or is being reviewed and cannot be changed.
 */
export function useOpenRoleEditor(botId: string, publishedRole: PublishedRole): () => void {
  const { t } = useTranslation();
  const startLoading = useScreenTaskStarter();
  const openScreenOnce = useOpenScreenOnce();

  /** Opens the editor, or shows why the role cannot be edited. */
  const openEditor = (role: PublishedRole) => {
    const preparation = prepareRoleForEditor(botId, role);
    switch (preparation.kind) {
      case 'inReview':
        toast(t('该角色正在审核中，无法修改'), { id: 'role-edit-blocked' });
        return;
      case 'outdated':
        toast.error(t('请稍后重试'));
        return;
      case 'ready': {
        const params = { id: preparation.roleId, creationMode: preparation.creationMode };
        openScreenOnce(() => router.push({ pathname: '/chat/roleEditor', params }));
      }
    }
  };

  const loadRoleAndOpenEditor = async () => {
    const { isStillCurrent } = startLoading();
    toast.loading(t('加载中...'), ROLE_LOADING_TOAST);
    const latestRole = await loadLatestPublishedRole(botId).finally(() =>
      toast.dismiss(ROLE_LOADING_TOAST.id),
    );
    // If loading has failed, pass the older `publishedRole`. `openEditor` then shows an error, or
    // that the role is in review.
    if (isStillCurrent()) openEditor(latestRole ?? publishedRole);
  };

  return () => {
    const ownRole = findContactByBotId(getContacts(), botId);
    const ownRoleOrCopy = findContactByBotOrTemplateId(getContacts(), { botId });
    if (ownRole?.sourceDeleted || ownRoleOrCopy?.sourceDeleted) {
      toast(t('该角色已删除'), { id: 'role-deleted' });
      return;
    }
    // If the user's own list lacks the role, the editor needs the latest version of the role.
    if (ownRole || publishedRole.source === 'latest') openEditor(publishedRole);
    else void loadRoleAndOpenEditor();
  };
}
