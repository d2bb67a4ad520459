import { isRefused, tellOnce } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { queryClient, queryKeys } from '@/core/query';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { voiceApi, type VoiceProfile } from '../service/voiceApi';
import { cutName } from '../voiceName';
import type { ClonedVoice } from './cloneVoice';

const refuse = (text: string): false => {
  toast.error(i18n.t(text));
  return false;
};

const askToSave = () =>
  new Promise<boolean>((answer) =>
    showAlert(i18n.t('是否确认保存？'), i18n.t('保存后音色不可修改'), [
      { text: i18n.t('确认保存'), onPress: () => answer(true) },
      { text: i18n.t('取消'), style: 'cancel', onPress: () => answer(false) },
    ]),
  );

/** A job that may be used up, since the answer to its saving was lost. */
let doubtfulJob: string | undefined;

/** What an earlier try has saved. */
async function findSaved({ jobId, voiceId }: ClonedVoice): Promise<VoiceProfile | undefined> {
  if (jobId !== doubtfulJob) return undefined;
  let loadMoreKey = '';
  do {
    const page = await voiceApi.getList({ limit: 10, loadMoreKey });
    const saved = page.profiles.find((profile) => profile.voiceId === voiceId);
    if (saved) return saved;
    loadMoreKey = page.loadMoreKey ?? '';
  } while (loadMoreKey);
  return undefined;
}

async function createProfile(clone: ClonedVoice, title: string): Promise<void> {
  const saved = await findSaved(clone);
  if (saved) {
    if (saved.title !== title) await voiceApi.updateProfile(saved.id, { title });
    return;
  }
  try {
    await voiceApi.createProfile({ jobId: clone.jobId, title });
  } catch (error) {
    if (!isRefused(error)) doubtfulJob = clone.jobId;
    throw error;
  }
}

async function save(name: string, clone?: ClonedVoice): Promise<boolean> {
  const signal = getSessionSignal();
  const title = cutName(name).trim();
  if (!title) return refuse('请输入音色名称');
  const { isApproved } = await checkText(title, 'NICKNAME_INPUT');
  if (signal.aborted) return false;
  if (!isApproved) return refuse('音色名称包含敏感词，请修改后重试');
  if (!(await askToSave()) || signal.aborted) return false;
  if (!clone) return refuse('没有克隆任务');

  await createProfile(clone, title);
  if (signal.aborted) return false;
  void queryClient.invalidateQueries({ queryKey: [queryKeys.clonedVoices] });
  void queryClient.invalidateQueries({ queryKey: [queryKeys.voiceStats] });
  toast.success(i18n.t('保存成功'));
  return true;
}

/** Keeps a finished clone under a name. True when that is done; else the user knows why not. */
export async function saveClonedVoice(name: string, clone?: ClonedVoice): Promise<boolean> {
  try {
    return await save(name, clone);
  } catch (error) {
    tellOnce(error, i18n.t('保存失败，请稍后重试'));
    return false;
  }
}
