import { isRejectedByServer } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted, throwIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getContacts, setContacts } from '@/core/state';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
import { disableVoiceOnContactsUsingVoiceId, updateContactToServer } from '@/roles/contacts';
import { voiceApi, type VoiceProfile } from '../service/voiceApi';
import { findVoiceNameProblem, VOICE_NAME_PROBLEM_TEXTS } from '../voiceName';
import { updateCachedVoices } from './clonedVoiceQueries';

/**
 * Renames a voice. If the title is not allowed, shows the reason as a toast, and resolves to false.
 * Rejects if a request fails or the user signs out.
 */
export async function renameVoice({ id }: VoiceProfile, title: string): Promise<boolean> {
  const signal = getSessionSignal();
  const problem = await rejectIfAborted(signal, findVoiceNameProblem(title));
  if (problem) {
    toast.error(i18n.t(VOICE_NAME_PROBLEM_TEXTS[problem]), {
      id: `rename-voice-${problem}`,
      providerKey: MODAL_TOAST_PROVIDER_KEY,
    });
    return false;
  }
  await rejectIfAborted(signal, voiceApi.updateProfile(id, { title }));
  updateCachedVoices((voices) =>
    voices.map((voice) => (voice.id === id ? { ...voice, title } : voice)),
  );
  return true;
}

/**
 * Turns off voice messages for all roles that use a deleted voice. Never rejects, because the
 * server also makes this change by itself when it deletes a voice.
 */
async function removeVoiceFromRoles(voiceId: string): Promise<void> {
  const usersOfVoice = getContacts().filter(({ voice }) => voice?.voiceId === voiceId);
  const changedIds = new Set(usersOfVoice.map(({ id }) => id));
  setContacts((contacts) => disableVoiceOnContactsUsingVoiceId(contacts, voiceId));
  const changedRoles = getContacts().filter(({ id }) => changedIds.has(id));
  await Promise.all(
    changedRoles.map(async ({ id, serverId, voice }) => {
      const { success } = await updateContactToServer({ serverId, updateInfo: { voice } });
      if (!success) logger.warning('Failed to remove a deleted voice from a role:', id);
    }),
  );
}

/**
 * Deletes a voice, and then removes the voice from all roles that use it. Rejects if the server
 * cannot delete the voice or the user signs out.
 */
export async function deleteVoice({ id, voiceId }: VoiceProfile): Promise<void> {
  const signal = getSessionSignal();
  try {
    await voiceApi.deleteProfile(id);
  } catch (error) {
    // Status 404 means that the voice is already deleted, so treat it as a success.
    const isGone = isRejectedByServer(error, [404]);
    if (!isGone) throw error;
  }
  throwIfAborted(signal);
  updateCachedVoices((voices) => voices.filter((voice) => voice.id !== id));
  await removeVoiceFromRoles(voiceId);
}
