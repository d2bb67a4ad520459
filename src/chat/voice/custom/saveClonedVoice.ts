import { isRejectedByServer, showErrorToast } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { queryClient, queryKeys } from '@/core/query';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { voiceApi, type VoiceProfile } from '../service/voiceApi';
import { truncateVoiceName } from '../voiceName';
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

/** Searches the user's saved voices on the server. */
async function findSavedProfile(voiceId: string): Promise<VoiceProfile | undefined> {
  let loadMoreKey = '';
  do {
    const page = await voiceApi.getList({ limit: 10, loadMoreKey });
    const saved = page.profiles.find((profile) => profile.voiceId === voiceId);
    if (saved) return saved;
    loadMoreKey = page.loadMoreKey ?? '';
  } while (loadMoreKey);
  return undefined;
}

/**
 * Saves the voice on the server. If an earlier request has already saved the voice, only updates
 * its name.
 */
async function saveVoiceProfile(clone: ClonedVoice, title: string): Promise<void> {
  const mayBeSaved = clone.jobId === unconfirmedJobId;
  const saved = mayBeSaved ? await findSavedProfile(clone.voiceId) : undefined;
  if (saved) {
    if (saved.title !== title) await voiceApi.updateProfile(saved.id, { title });
    unconfirmedJobId = undefined;
    return;
  }
  try {
    await voiceApi.createProfile({ jobId: clone.jobId, title });
  } catch (error) {
    if (!isRejectedByServer(error)) unconfirmedJobId = clone.jobId;
    throw error;
  }
}

/**
 * Returns why the name is not allowed for a voice, as a translation key. Returns undefined if the
 * name is allowed.
 */
async function findNameProblem(title: string): Promise<string | undefined> {
  if (!title) return '请输入音色名称';
  const { isApproved } = await checkText(title, 'NICKNAME_INPUT');
  return isApproved ? undefined : '音色名称包含敏感词，请修改后重试';
}

async function checkAndSaveVoice(name: string, clone: ClonedVoice | undefined): Promise<boolean> {
  const signal = getSessionSignal();
  const title = truncateVoiceName(name).trim();
  const nameProblem = await findNameProblem(title);
  if (signal.aborted) return false;
  if (nameProblem) {
    toast.error(i18n.t(nameProblem));
    return false;
  }
  const isConfirmed = await askToConfirmSaving();
  if (!isConfirmed || signal.aborted) return false;
  if (!clone) {
    toast.error(i18n.t('没有克隆任务'));
    return false;
  }

  await saveVoiceProfile(clone, title);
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
export async function saveClonedVoice(
  name: string,
  clone: ClonedVoice | undefined,
): Promise<boolean> {
  try {
    return await checkAndSaveVoice(name, clone);
  } catch (error) {
    showErrorToast(error, i18n.t('保存失败，请稍后重试'));
    return false;
  }
}
