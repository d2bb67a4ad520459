import { isRejectedByServer, showErrorToast } from '@/core/api';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { fetchClonedVoices } from '../service/fetchClonedVoices';
import { voiceApi } from '../service/voiceApi';
import { findVoiceNameProblem, truncateVoiceName, VOICE_NAME_PROBLEM_TEXTS } from '../voiceName';
import type { ClonedVoice } from './cloneVoice';

const askToConfirmSaving = () =>
  new Promise<boolean>((resolve) =>
    showAlert(i18n.t('是否确认保存？'), i18n.t('保存后音色不可修改'), [
      { text: i18n.t('确认保存'), onPress: () => resolve(true) },
      { text: i18n.t('取消'), style: 'cancel', onPress: () => resolve(false) },
    ]),
  );

/**
 * Ids of clone jobs whose voices may already be saved, because the request to save them got no
 * response. The server refuses to save a voice twice, so the next attempt first searches the user's
 * saved voices. After a restart, there are no more attempts, because the cloning screen is empty.
 */
const possiblySavedJobIds = new Set<string>();

/**
 * Saves the voice on the server. If an earlier request has already saved the voice, only updates
 * its name.
 */
async function createOrRenameVoiceProfile(
  { jobId, voiceId }: ClonedVoice,
  title: string,
): Promise<void> {
  const savedVoices = possiblySavedJobIds.has(jobId) ? await fetchClonedVoices() : [];
  const savedVoice = savedVoices.find((voice) => voice.voiceId === voiceId);
  if (savedVoice) {
    if (savedVoice.title !== title) await voiceApi.updateProfile(savedVoice.id, { title });
    return;
  }
  try {
    await voiceApi.createProfile({ jobId, title });
  } catch (error) {
    if (!isRejectedByServer(error)) possiblySavedJobIds.add(jobId);
    throw error;
  }
}

/**
 * Checks the name, asks for confirmation, and saves the voice. Resolves to false if the name is not
 * allowed or the user cancels. Rejects if a request fails or the user signs out.
 */
async function checkAndSaveVoice(name: string, clone: ClonedVoice): Promise<boolean> {
  const signal = getSessionSignal();
  const title = truncateVoiceName(name).trim();
  const nameProblem = await rejectIfAborted(signal, findVoiceNameProblem(title));
  if (nameProblem) {
    toast.error(i18n.t(VOICE_NAME_PROBLEM_TEXTS[nameProblem]));
    return false;
  }
  const isConfirmed = await rejectIfAborted(signal, askToConfirmSaving());
  if (!isConfirmed) return false;

  await rejectIfAborted(signal, createOrRenameVoiceProfile(clone, title));
  void queryClient.invalidateQueries({ queryKey: [queryKeys.clonedVoices] });
  void queryClient.invalidateQueries({ queryKey: [queryKeys.voiceStats] });
  toast.success(i18n.t('保存成功'));
  return true;
}

/**
 * Asks the user for confirmation, and then saves a cloned voice under a name. Resolves to whether
 * the voice was saved. Never rejects: errors are shown to the user.
 */
export async function saveClonedVoice(name: string, clone: ClonedVoice): Promise<boolean> {
  try {
    return await checkAndSaveVoice(name, clone);
  } catch (error) {
    // `showErrorToast` shows nothing if the user has signed out.
    showErrorToast(error, i18n.t('保存失败，请稍后重试'));
    return false;
  }
}
