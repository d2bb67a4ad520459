import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
import { useContact } from '@/roles/contacts';
import { moderateUserPersona, saveUserPersona } from './persona';
import { TextEditor } from './TextEditor';

const MODAL_TOAST_OPTIONS = { providerKey: MODAL_TOAST_PROVIDER_KEY };
const LOADING_TOAST = { id: 'myPersona-loading', ...MODAL_TOAST_OPTIONS };

interface UserPersonaEditorProps {
  contactId: string;
  placeholder?: string;
}

/** Edits the user's persona for a role, and saves the persona on the server. */
export function UserPersonaEditor({ contactId, placeholder }: UserPersonaEditorProps) {
  const { t } = useTranslation();
  const { contact, updateContact } = useContact(contactId);
  const roleName = contact?.name ?? '';
  useFocusEffect(
    useCallback(() => {
      sensorTrack.setPathname('/chat/fullscreenInput');
      sensorTrack.updatePageInfo({ id: contactId, title: roleName, type: 'ROLE' });
      sensorTrack.pageView();
    }, [contactId, roleName]),
  );

  const checkAndSave = async (
    text: string,
    replaceText: (text: string) => void,
  ): Promise<boolean> => {
    if (!contact) {
      toast.error(t('当前角色已在其他设备删除，请重新创建角色'), MODAL_TOAST_OPTIONS);
      return false;
    }
    toast.loading(t('创建中'), LOADING_TOAST);
    const approvedText = await moderateUserPersona(text, replaceText);
    toast.dismiss(LOADING_TOAST.id);
    if (approvedText === null) return false;

    const result = await saveUserPersona(contact.serverId, approvedText);
    if (!result.success) {
      const reason = result.hasDeletedOnServer
        ? t('当前角色已在其他设备删除，请重新创建角色')
        : t('保存失败，请稍后重试');
      showErrorToast(result.error, reason, MODAL_TOAST_OPTIONS);
      return false;
    }
    updateContact('myPersona', approvedText);
    toast.success(t('保存成功'));
    return true;
  };

  return (
    <TextEditor
      inputId="myPersona"
      placeholder={placeholder}
      // The text needs no loading state, because the roles are stored on the device.
      savedText={contact?.myPersona ?? ''}
      onSave={checkAndSave}
    />
  );
}
