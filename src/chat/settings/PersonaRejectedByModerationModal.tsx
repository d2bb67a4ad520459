import { router } from 'expo-router';
import { useState } from 'react';
import { i18n } from '@/core/i18n';
import { getContacts } from '@/core/state';
import { toast } from '@/platform/toast';
import { isRoleEditBlocked, toEditorMode } from '@/roles/contacts';
import { SettingsOptimizeModal } from './SettingsOptimizeModal';

/**
 * Asks whether to edit the role's persona, because moderation has refused it. Mount this component
 * only after a refusal, since it asks as soon as it is mounted.
 */
export function PersonaRejectedByModerationModal({ contactId }: { contactId: string }) {
  const [isOpen, setIsOpen] = useState(true);
  const close = () => setIsOpen(false);
  return (
    <SettingsOptimizeModal
      visible={isOpen}
      onClose={close}
      onConfirm={() => {
        close();
        openRoleEditor(contactId);
      }}
    />
  );
}

/** Opens the role editor. The editor checks the role's persona again and suggests a better one. */
function openRoleEditor(id: string): void {
  // Read the role again, because moderation may have begun to review it after this screen was
  // opened. Roles cannot be edited during a review.
  const contact = getContacts().find((known) => known.id === id);
  // The role is no longer on this device. The settings screen already shows this, so do nothing.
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
