import { router } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { Contact, ContactVoice, FeatureUseFrequency } from '@/model';
import { toast } from '@/platform/toast';
import { useContact } from '@/roles/contacts';
import { useLeaveGuard, useScreenTaskStarter } from '@/ui/kit';
import { useCheckRouteExists } from '../../composer/actions/useCheckRouteExists';
import { askToSaveVoice } from '../askToSaveVoice';
import { getVoiceMessageFrequency } from './voiceMessageFrequencies';
import { saveRoleVoice } from './saveRoleVoice';

/**
 * Whether both voices have the same id and the same frequency. The server sends an empty id for
 * roles without a voice.
 */
const isSameVoice = (a?: ContactVoice, b?: ContactVoice) =>
  (a?.voiceId || '') === (b?.voiceId || '') &&
  getVoiceMessageFrequency(a) === getVoiceMessageFrequency(b);

/**
 * Holds the voice that the user has selected on the voice screen. Returns functions that change and
 * save the voice.
 */
export function useRoleVoiceEditor(roleId: string, shouldStartCallAfterSave: boolean) {
  const { t } = useTranslation();
  const beginSaving = useScreenTaskStarter();
  const hasScreen = useCheckRouteExists();
  const { contact, updateContact } = useContact(roleId);
  const { voice, ...selection } = useVoiceSelection(contact?.voice);
  const [isSaving, setIsSaving] = useState(false);

  /**
   * Saves the selected voice on the server, and then in the role's record on this device. If the
   * voice cannot be saved, shows the reason and resolves to false.
   */
  async function storeVoice(role: Contact): Promise<boolean> {
    setIsSaving(true);
    try {
      const isSaved = await saveRoleVoice(role, voice);
      // Update the role before `isSaving` ends, or the saved voice would count as an unsaved change.
      if (isSaved) updateContact('voice', voice);
      return isSaved;
    } finally {
      setIsSaving(false);
    }
  }

  const hasChanges = contact !== undefined && !isSameVoice(voice, contact.voice);
  const leave = useLeaveGuard(isSaving || hasChanges, (discard) => {
    if (isSaving) toast(t('正在保存...'), { id: 'saving' });
    else askToSaveVoice(t('未完成音色设置，是否离开？离开后信息不保存。'), saveAndLeave, discard);
  });

  /**
   * Saves the selected voice, and then closes the screen. If the user came here to choose a voice for
   * a call, starts the call.
   */
  async function saveAndLeave(): Promise<void> {
    if (!contact || isSaving) return;
    const { isStillCurrent } = beginSaving();
    const isSaved = await storeVoice(contact);
    if (!isSaved) return;
    toast.success(t('保存成功'));
    if (!isStillCurrent()) return;
    leave();
    if (shouldStartCallAfterSave && voice?.voiceId && hasScreen('/trtc/call')) {
      router.push({ pathname: '/trtc/call', params: { id: contact.id } });
    }
  }

  return { contact, voice, isSaving, save: () => void saveAndLeave(), ...selection };
}

/**
 * Holds the voice that the user has selected, with functions that change the selection. Until the
 * first change, this is the saved voice, which may still be loading.
 */
function useVoiceSelection(savedVoice: ContactVoice | undefined) {
  const [changedVoice, setChangedVoice] = useState<ContactVoice>();
  return {
    voice: changedVoice ?? savedVoice,
    setFrequency: (frequency: FeatureUseFrequency) =>
      setChangedVoice((current = savedVoice) => ({ ...current, frequency })),
    /**
     * Selects a voice, and keeps the selected frequency of voice messages, even "never". If no
     * frequency was selected yet, selects "sometimes".
     */
    chooseVoice: (voiceId: string, voiceName: string) =>
      setChangedVoice((current = savedVoice) => ({
        frequency: current?.frequency || 'sometimes',
        voiceId,
        voiceName,
      })),
    /**
     * Updates the name of the selected voice after the user has renamed the voice. Renaming another
     * voice changes nothing.
     */
    updateVoiceName: (voiceId: string, voiceName: string) =>
      setChangedVoice((current) => {
        const shownVoice = current ?? savedVoice;
        return shownVoice?.voiceId === voiceId ? { ...shownVoice, voiceName } : current;
      }),
    /**
     * Call this after `deleteVoice`, which updates only saved settings. If the user has selected
     * the deleted voice but not saved the selection yet, the selection changes to "never" (no voice
     * messages).
     */
    removeVoice: (voiceId: string) =>
      setChangedVoice((current) =>
        current?.voiceId === voiceId ? { frequency: 'never' } : current,
      ),
  };
}

export type RoleVoiceEditor = ReturnType<typeof useRoleVoiceEditor>;
