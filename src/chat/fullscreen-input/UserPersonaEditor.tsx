import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { getContacts } from '@/core/state';
import type { Contact } from '@/model';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
import { useContact } from '@/roles/contacts';
import { moderateUserPersona, saveUserPersona } from './persona';
import { TextEditor, type TextEditorSaveResult } from './TextEditor';

const MODAL_TOAST_OPTIONS = { providerKey: MODAL_TOAST_PROVIDER_KEY };
const LOADING_TOAST = { id: 'myPersona-loading', ...MODAL_TOAST_OPTIONS };

interface UserPersonaEditorProps {
  contactId: string;
  placeholder?: string;
}

function useTrackPageView(contactId: string): void {
  useFocusEffect(
    useCallback(() => {
      const role = getContacts().find(({ id }) => id === contactId);
      sensorTrack.setPathname('/chat/fullscreenInput');
      sensorTrack.updatePageInfo({ id: contactId, title: role?.name ?? '', type: 'ROLE' });
      sensorTrack.pageView();
    }, [contactId]),
  );
}

/** Edits the user's persona for a role, and saves the persona on the server. */
export function UserPersonaEditor({ contactId, placeholder }: UserPersonaEditorProps) {
  const { t } = useTranslation();
  const { contact, updateContact } = useContact(contactId);
  useTrackPageView(contactId);

  const checkAndSave = async (role: Contact, persona: string): Promise<TextEditorSaveResult> => {
    const { isApproved, text } = await moderateUserPersona(persona);
    if (!isApproved) return { isSaved: false, text };

    const result = await saveUserPersona(role.serverId, text);
    if (!result.success) {
      const reason = result.hasDeletedOnServer
        ? t('当前角色已在其他设备删除，请重新创建角色')
        : t('保存失败，请稍后重试');
      showErrorToast(result.error, reason, MODAL_TOAST_OPTIONS);
      return { isSaved: false, text };
    }
    updateContact('myPersona', text);
    toast.success(t('保存成功'));
    return { isSaved: true, text };
  };

  const save = async (persona: string): Promise<TextEditorSaveResult> => {
    if (!contact) {
      toast.error(t('当前角色已在其他设备删除，请重新创建角色'), MODAL_TOAST_OPTIONS);
      return { isSaved: false, text: persona };
    }
    toast.loading(t('创建中'), LOADING_TOAST);
    try {
      return await checkAndSave(contact, persona);
    } finally {
      toast.dismiss(LOADING_TOAST.id);
    }
  };

  return (
    <TextEditor
      inputId="myPersona"
      placeholder={placeholder}
      // The text needs no loading state, because the roles are stored on the device.
      savedText={contact?.myPersona ?? ''}
      onSave={save}
    />
  );
}
