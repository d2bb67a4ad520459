import { router } from 'expo-router';
import { useTranslation } from 'react-i18next';
import type { Contact, ContactVoice } from '@/model';
import { toast } from '@/platform/toast';
import { useLeaveGuard, useScreenTaskStarter } from '@/ui/kit';
import { useExclusiveTask } from '../../useExclusiveTask';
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
  /** Whether the user has come to this screen to choose a voice for a call. */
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
  const startScreenTask = useScreenTaskStarter();
  const { isBusy: isSaving, run } = useExclusiveTask();
  const hasChanges = contact !== undefined && !isSameVoice(voice, contact.voice);

  const saveAndLeave = (leaveScreen: () => void): Promise<void> =>
    run(async () => {
      if (!contact) return;
      const { isStillCurrent } = startScreenTask();
      const isSaved = await saveRoleVoice(contact, voice);
      if (!isSaved) return;
      toast.success(t('保存成功'));
      if (!isStillCurrent()) return;
      leaveScreen();
      if (shouldStartCallAfterSave && voice?.voiceId) {
        router.push({ pathname: '/trtc/call', params: { id: contact.id } });
      }
    });

  const leave = useLeaveGuard(isSaving || hasChanges, (proceed) => {
    if (isSaving) {
      toast(t('正在保存...'), { id: 'saving' });
    } else {
      const question = t('未完成音色设置，是否离开？离开后信息不保存。');
      askToSaveVoice(question, () => saveAndLeave(proceed), proceed);
    }
  });

  return { isSaving, save: () => void saveAndLeave(leave) };
}
