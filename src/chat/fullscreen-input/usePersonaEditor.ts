import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { tellOnce } from '@/core/api';
import { MODAL_TOAST, toast } from '@/platform/toast';
import { useContact } from '@/roles/contacts';
import { checkPersona } from './checkPersona';
import { savePersona } from './savePersona';

const LOADING = { id: 'myPersona-loading', providerKey: MODAL_TOAST };

/** What the user says of themselves to one role. It is saved from the editor itself. */
export function usePersonaEditor(contactId?: string) {
  const { t } = useTranslation();
  const { contact, updateContact } = useContact(contactId ?? '');
  const [isSaving, setIsSaving] = useState(false);
  const title = contact?.name ?? '';
  useFocusEffect(
    useCallback(() => {
      if (!contactId) return;
      sensorTrack.setPathname('/chat/fullscreenInput');
      sensorTrack.updatePageInfo({ id: contactId, title, type: 'ROLE' });
      sensorTrack.pageView();
    }, [contactId, title]),
  );

  return {
    text: contact?.myPersona ?? '',
    isSaving,
    /** True once the text is kept. */
    async save(text: string, onClean: (text: string) => void): Promise<boolean> {
      if (!contact || isSaving) return false;
      setIsSaving(true);
      try {
        toast.loading(t('创建中'), LOADING);
        const approved = await checkPersona(text, onClean);
        toast.dismiss(LOADING.id);
        if (approved === null) return false;
        const answer = await savePersona(contact.serverId, approved);
        if (!answer.success) {
          const reason = answer.hasDeletedOnServer
            ? t('当前角色已在其他设备删除，请重新创建角色')
            : t('保存失败，请稍后重试');
          tellOnce(answer.error, reason, { providerKey: MODAL_TOAST });
          return false;
        }
        updateContact('myPersona', approved);
        toast.success(t('保存成功'));
        return true;
      } finally {
        setIsSaving(false);
      }
    },
  };
}
