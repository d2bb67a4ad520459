import { router } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { Contact, ContactVoice, Frequency } from '@/model';
import { toast } from '@/platform/toast';
import { useContact } from '@/roles/contacts';
import { useLeaveGuard, useScreenWork, type ScreenWork } from '@/ui/kit';
import { useHasScreen } from '../../composer/actions/useHasScreen';
import { askToSaveVoice } from '../askToSaveVoice';
import { getFrequency } from './frequency';
import { saveVoice } from './saveVoice';

/** The server knows a role without a voice by an empty id. */
const isSameVoice = (a?: ContactVoice, b?: ContactVoice) =>
  (a?.voiceId || '') === (b?.voiceId || '') && getFrequency(a) === getFrequency(b);

/** The voice that is chosen on the screen. The role gets it with the save. */
export function useRoleVoice(id: string, callsAfterSave: boolean) {
  const { t } = useTranslation();
  const begin = useScreenWork();
  const hasScreen = useHasScreen();
  const { contact, updateContact } = useContact(id);
  // Until the user touches it the screen follows the role, whose voice may still arrive.
  const [chosen, setChosen] = useState<ContactVoice>();
  const voice = chosen ?? contact?.voice;
  const [isSaving, setIsSaving] = useState(false);

  const hasChanges = !!contact && !isSameVoice(voice, contact.voice);
  const leave = useLeaveGuard(isSaving || hasChanges, (discard) => {
    if (isSaving) return void toast(t('正在保存...'), { id: 'saving' });
    askToSaveVoice(t('未完成音色设置，是否离开？离开后信息不保存。'), save, discard);
  });

  async function save(): Promise<void> {
    if (!contact || isSaving) return;
    const work = begin();
    setIsSaving(true);
    const isSaved = await saveVoice(contact, voice);
    setIsSaving(false);
    if (isSaved) finish(contact, work);
  }

  function finish(role: Contact, { isHere }: ScreenWork): void {
    updateContact('voice', voice);
    toast.success(t('保存成功'));
    if (isHere()) {
      leave();
      if (callsAfterSave && voice?.voiceId && hasScreen('/trtc/call')) {
        router.push({ pathname: '/trtc/call', params: { id: role.id } });
      }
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
