import { isRejectedByServer, showErrorToast } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { voiceApi, type VoiceProfile } from '../service/voiceApi';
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
 * Id of a clone job whose voice may already be saved, because the request to save it got no
 * response. The server refuses to save a voice twice, so the next attempt first searches the user's
 * saved voices.
 */
let unconfirmedJobId: string | undefined;

async function findClonedVoiceProfile(voiceId: string): Promise<VoiceProfile | undefined> {
  const requestedKeys = new Set<string>();
  let loadMoreKey = '';
  do {
    requestedKeys.add(loadMoreKey);
    const page = await voiceApi.getList({ limit: 10, loadMoreKey });
    const saved = page.profiles.find((profile) => profile.voiceId === voiceId);
    if (saved) return saved;
    loadMoreKey = page.loadMoreKey ?? '';
    // If the server returns a key twice, stop, because the pages would repeat endlessly.
  } while (loadMoreKey && !requestedKeys.has(loadMoreKey));
  return undefined;
}

/**
 * Saves the voice on the server. If an earlier request has already saved the voice, only updates
 * its name.
 */
async function saveClonedVoiceProfile(
  { jobId, voiceId }: ClonedVoice,
  title: string,
): Promise<void> {
  const mayBeSaved = jobId === unconfirmedJobId;
  const saved = mayBeSaved ? await findClonedVoiceProfile(voiceId) : undefined;
  if (!saved) await createClonedVoiceProfile(jobId, title);
  else if (saved.title !== title) await voiceApi.updateProfile(saved.id, { title });
  unconfirmedJobId = undefined;
}

async function createClonedVoiceProfile(jobId: string, title: string): Promise<void> {
  try {
    await voiceApi.createProfile({ jobId, title });
  } catch (error) {
    // If there was no response, the server may have saved the voice. Remember the job, so that the
    // next attempt checks this first.
    if (!isRejectedByServer(error)) unconfirmedJobId = jobId;
    throw error;
  }
}

/**
 * Checks the name, asks for confirmation, and saves the voice. Resolves to false if the voice was
 * not saved, for example because the user has cancelled. Rejects if a request fails.
 */
async function checkAndSaveVoice(name: string, clone: ClonedVoice): Promise<boolean> {
  const signal = getSessionSignal();
  const title = truncateVoiceName(name).trim();
  const nameProblem = await findVoiceNameProblem(title);
  if (signal.aborted) return false;
  if (nameProblem) {
    toast.error(i18n.t(VOICE_NAME_PROBLEM_TEXTS[nameProblem]));
    return false;
  }
  const isConfirmed = await askToConfirmSaving();
  if (!isConfirmed || signal.aborted) return false;

  await saveClonedVoiceProfile(clone, title);
  if (signal.aborted) return false;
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
    // After a sign-out, requests reject with `AbortedError`, which `showErrorToast` ignores.
    showErrorToast(error, i18n.t('保存失败，请稍后重试'));
    return false;
  }
}
