import { router } from 'expo-router';
import { useTranslation } from 'react-i18next';
import type { Contact, ContactVoice } from '@/model';
import { toast } from '@/platform/toast';
import { useSaveAndLeave } from '@/ui/kit';
import { askToSaveVoice } from '../askToSaveVoice';
import { saveRoleVoice } from './saveRoleVoice';
import { getVoiceMessageFrequency } from './voiceMessageFrequencies';

/**
 * Treats an empty `voiceId` like a missing one, because the server sends an empty id for roles
 * without a voice.
 */
const isSameVoice = (a?: ContactVoice, b?: ContactVoice): boolean =>
  (a?.voiceId || '') === (b?.voiceId || '') &&
  getVoiceMessageFrequency(a) === getVoiceMessageFrequency(b);

interface SaveRoleVoiceOptions {
  /** The role. Undefined if it was deleted. */
  contact: Contact | undefined;
  /** The voice that the user has selected for the role. */
  voice: ContactVoice | undefined;
  /**
   * Whether the user has come to this screen to choose a voice for a call. If so, each save starts
   * the call, even a save that the user only confirms when leaving the screen.
   */
  shouldStartCallAfterSave: boolean;
}

/**
 * Saves the selected voice for the role, and then closes the screen. If the user leaves the screen
 * earlier, asks whether to save the voice.
 */
export function useSaveRoleVoice({
  contact,
  voice,
  shouldStartCallAfterSave,
}: SaveRoleVoiceOptions) {
  const { t } = useTranslation();
  const { isSaving, saveAndLeave } = useSaveAndLeave({
    hasChanges: contact !== undefined && !isSameVoice(voice, contact.voice),
    async save() {
      if (!contact) return false;
      const isSaved = await saveRoleVoice(contact, voice);
      if (isSaved) toast.success(t('保存成功'));
      return isSaved;
    },
    onClosed() {
      if (!shouldStartCallAfterSave || !voice?.voiceId) return;
      router.push({ pathname: '/trtc/call', params: { id: contact?.id } });
    },
    ask({ save, leave }) {
      askToSaveVoice(t('未完成音色设置，是否离开？离开后信息不保存。'), save, leave);
    },
  });
  return { isSaving, save: () => void saveAndLeave() };
}
