import { router } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import type { Contact, ContactVoice, Frequency } from '@/model';
import { toast } from '@/platform/toast';
import { updateContactToServer, useContact } from '@/roles/contacts';
import { useLeaveGuard, useScreenTask } from '@/ui/kit';
import { useHasScreen } from '../../composer/actions/useHasScreen';
import { askToSaveVoice } from '../askToSaveVoice';
import { getVoiceFrequency } from './frequency';

/**
 * Whether both voices have the same id and the same frequency. The server sends an empty id for
 * roles without a voice.
 */
const isSameVoice = (a?: ContactVoice, b?: ContactVoice) =>
  (a?.voiceId || '') === (b?.voiceId || '') && getVoiceFrequency(a) === getVoiceFrequency(b);

const trackSavedVoice = (title: 'frequency' | 'type', content?: string) =>
  sensorTrack.click('edit_settings_click', { content_info: { title, content } });

/**
 * Saves a role's voice on the server. Resolves to false if the request fails or the user signs out.
 * Shows errors to the user.
 */
async function saveVoiceOnServer({ serverId }: Contact, voice?: ContactVoice): Promise<boolean> {
  if (!voice?.voiceId && getVoiceFrequency(voice) !== 'never') {
    toast.error(i18n.t('请选择音色'), { id: 'select-voice-color' });
    return false;
  }
  trackSavedVoice('frequency', voice?.frequency);
  trackSavedVoice('type', voice?.voiceId);
  const signal = getSessionSignal();
  const { success, hasDeletedOnServer, error } = await updateContactToServer({
    serverId,
    updateInfo: { voice: voice ?? null },
  });
  if (signal.aborted) return false;
  if (success) return true;
  const message = hasDeletedOnServer
    ? '当前角色已在其他设备删除，请重新创建角色'
    : '保存失败，请稍后重试';
  showErrorToast(error, i18n.t(message));
  return false;
}

/**
 * Holds the voice that the user has selected on the voice screen. Returns functions that change and
 * save the voice.
 */
export function useRoleVoice(roleId: string, shouldCallAfterSave: boolean) {
  const { t } = useTranslation();
  const beginSaving = useScreenTask();
  const hasScreen = useHasScreen();
  const { contact, updateContact } = useContact(roleId);
  // The voice with the user's unsaved changes. Undefined if there are no changes. The screen then
  // shows the saved voice, which may still be loading.
  const [changedVoice, setChangedVoice] = useState<ContactVoice>();
  const voice = changedVoice ?? contact?.voice;
  const [isSaving, setIsSaving] = useState(false);

  const hasChanges = contact !== undefined && !isSameVoice(voice, contact.voice);
  const leave = useLeaveGuard(isSaving || hasChanges, (discard) => {
    if (isSaving) {
      toast(t('正在保存...'), { id: 'saving' });
      return;
    }
    askToSaveVoice(t('未完成音色设置，是否离开？离开后信息不保存。'), save, discard);
  });

  async function save(): Promise<void> {
    if (!contact || isSaving) return;
    const { isStillCurrent } = beginSaving();
    setIsSaving(true);
    let isSaved = false;
    try {
      isSaved = await saveVoiceOnServer(contact, voice);
    } finally {
      setIsSaving(false);
    }
    if (!isSaved) return;

    updateContact('voice', voice);
    toast.success(t('保存成功'));
    if (!isStillCurrent()) return;
    leave();
    if (shouldCallAfterSave && voice?.voiceId && hasScreen('/trtc/call')) {
      router.push({ pathname: '/trtc/call', params: { id: contact.id } });
    }
  }

  return {
    contact,
    voice,
    isSaving,
    save: () => void save(),
    setFrequency: (frequency: Frequency) => setChangedVoice({ ...voice, frequency }),
    chooseVoice: (voiceId: string, voiceName: string) =>
      setChangedVoice({ frequency: voice?.frequency || 'sometimes', voiceId, voiceName }),
    /** Updates the name of the selected voice after the user has renamed the voice. */
    updateVoiceName: (voiceId: string, voiceName: string) =>
      setChangedVoice((current) => {
        const shownVoice = current ?? contact?.voice;
        return shownVoice?.voiceId === voiceId ? { ...shownVoice, voiceName } : current;
      }),
    /** Resets the selection after the selected voice was deleted. */
    removeVoice: (voiceId: string) =>
      setChangedVoice((current) =>
        current?.voiceId === voiceId ? { frequency: 'never' } : current,
      ),
  };
}
