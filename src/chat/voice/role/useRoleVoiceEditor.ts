import { useState } from 'react';
import type { ContactVoice, FeatureUseFrequency } from '@/model';
import { useContact } from '@/roles/contacts';
import { useSaveRoleVoice } from './useSaveRoleVoice';

/**
 * Holds the voice that the user has selected for a role, and how often the role sends voice
 * messages. Until the first change, these are the saved settings of the role.
 */
export function useRoleVoiceEditor(roleId: string, shouldStartCallAfterSave: boolean) {
  const { contact } = useContact(roleId);
  const [editedVoice, setEditedVoice] = useState<ContactVoice>();
  const voice = editedVoice ?? contact?.voice;
  const { isSaving, save } = useSaveRoleVoice({ contact, voice, shouldStartCallAfterSave });

  /** Does nothing during a save, because the save would not include the change. */
  const edit = (newVoice: ContactVoice) => {
    if (!isSaving) setEditedVoice(newVoice);
  };

  return {
    contact,
    voice,
    isSaving,
    save,
    setFrequency: (frequency: FeatureUseFrequency) => edit({ ...voice, frequency }),
    /**
     * Selects a voice, and keeps the selected frequency of voice messages, even "never". If no
     * frequency was selected yet, selects "sometimes".
     */
    chooseVoice: (voiceId: string, voiceName: string) =>
      edit({ frequency: voice?.frequency || 'sometimes', voiceId, voiceName }),
    /**
     * Updates the selection after the user has renamed a cloned voice. Unlike `edit`, also works
     * during a save, because the server already has the new name.
     */
    updateVoiceName(voiceId: string, voiceName: string): void {
      if (voice?.voiceId === voiceId) setEditedVoice({ ...voice, voiceName });
    },
    /**
     * Updates the selection after `deleteVoice`, which has already removed the voice from the saved
     * roles. If the voice was selected, the role will send no voice messages.
     */
    removeVoice(voiceId: string): void {
      if (voice?.voiceId === voiceId) setEditedVoice({ frequency: 'never' });
    },
  };
}

export type RoleVoiceEditor = ReturnType<typeof useRoleVoiceEditor>;
