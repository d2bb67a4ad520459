import { router } from 'expo-router';
import { i18n } from '@/core/i18n';
import { getContacts } from '@/core/state';
import { toast } from '@/platform/toast';
import { isRoleEditBlocked, toEditorMode } from '@/roles/contacts';

/** Opens the editor, which has the role's persona reviewed and offers a better one. */
export function openRoleEditor(id: string): void {
  // Its review may have begun since the screen was opened.
  const contact = getContacts().find((known) => known.id === id);
  if (!contact) return;
  if (contact.sourceDeleted) {
    toast(i18n.t('该角色已删除'), { id: 'role-deleted' });
  } else if (isRoleEditBlocked(contact)) {
    toast(i18n.t('该角色正在审核中，无法修改'), { id: 'role-edit-blocked' });
  } else {
    const creationMode = toEditorMode({ remoteMode: contact.creationMode });
    router.push({
      pathname: '/chat/roleEditor',
      params: { id, needOptimize: 'true', creationMode },
    });
  }
}
