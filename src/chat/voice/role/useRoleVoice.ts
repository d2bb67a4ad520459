import { router, useNavigation } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { Contact, ContactVoice, Frequency } from '@/model';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { useContact } from '@/roles/contacts';
import { useLeaveGuard } from '@/ui/kit';
import { useHasScreen } from '../../composer/actions/useHasScreen';
import { getFrequency } from './frequency';
import { saveVoice } from './saveVoice';

/** The server knows a role without a voice by an empty id. */
const isSameVoice = (a?: ContactVoice, b?: ContactVoice) =>
  (a?.voiceId || '') === (b?.voiceId || '') && getFrequency(a) === getFrequency(b);

/** The voice that is chosen on the screen. The role gets it with the save. */
export function useRoleVoice(id: string, callsAfterSave: boolean) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const hasScreen = useHasScreen();
  const { contact, updateContact } = useContact(id);
  // Until the user touches it the screen follows the role, whose voice may still arrive.
  const [chosen, setChosen] = useState<ContactVoice>();
  const voice = chosen ?? contact?.voice;
  const [isSaving, setIsSaving] = useState(false);

  const leave = useLeaveGuard(!!contact && !isSameVoice(voice, contact.voice), (discard) =>
    showAlert(t('未保存的修改'), t('未完成音色设置，是否离开？离开后信息不保存。'), [
      { text: t('保存'), onPress: () => void save() },
      { text: t('离开'), style: 'destructive', onPress: discard },
      { text: t('取消'), style: 'cancel' },
    ]),
  );

  async function save(): Promise<void> {
    if (!contact || isSaving) return;
    setIsSaving(true);
    const isSaved = await saveVoice(contact, voice);
    setIsSaving(false);
    if (isSaved) finish(contact);
  }

  function finish(role: Contact): void {
    updateContact('voice', voice);
    toast.success(t('保存成功'));
    // Whoever has left meanwhile would lose a second screen.
    if (!navigation.isFocused()) return;
    leave();
    if (callsAfterSave && voice?.voiceId && hasScreen('/trtc/call')) {
      router.push({ pathname: '/trtc/call', params: { id: role.id } });
    }
  }

  return {
    contact,
    voice,
    isSaving,
    save: () => void save(),
    setFrequency: (frequency: Frequency) => setChosen({ ...voice, frequency }),
    choose: (voiceId: string, voiceName: string) =>
      setChosen({ frequency: voice?.frequency || 'sometimes', voiceId, voiceName }),
    /** A voice was renamed. */
    follow: (voiceId: string, voiceName: string) =>
      setChosen((current) => {
        const shown = current ?? contact?.voice;
        return shown?.voiceId === voiceId ? { ...shown, voiceName } : current;
      }),
    /** A voice is no more. */
    drop: (voiceId: string) =>
      setChosen((current) => (current?.voiceId === voiceId ? { frequency: 'never' } : current)),
  };
}
