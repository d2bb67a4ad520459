import { getServerWords } from '@/core/api';
import { getSessionGeneration } from '@/core/events';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { queryClient, queryKeys } from '@/core/query';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { voiceApi } from '../service/voiceApi';
import { cutName } from '../voiceName';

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

async function save(name: string, jobId?: string): Promise<boolean> {
  const session = getSessionGeneration();
  const title = cutName(name).trim();
  if (!title) return refuse('请输入音色名称');
  const { isApproved } = await checkText(title, 'NICKNAME_INPUT');
  if (session !== getSessionGeneration()) return false;
  if (!isApproved) return refuse('音色名称包含敏感词，请修改后重试');
  if (!(await askToSave()) || session !== getSessionGeneration()) return false;
  if (!jobId) return refuse('没有克隆任务');

  await voiceApi.createProfile({ jobId, title });
  if (session !== getSessionGeneration()) return false;
  void queryClient.invalidateQueries({ queryKey: [queryKeys.clonedVoices] });
  void queryClient.invalidateQueries({ queryKey: [queryKeys.voiceStats] });
  toast.success(i18n.t('保存成功'));
  return true;
}

/** Keeps a finished clone under a name. True when that is done; else the user knows why not. */
export async function saveClonedVoice(name: string, jobId?: string): Promise<boolean> {
  try {
    return await save(name, jobId);
  } catch (error) {
    // The API client tells what the server said, and nothing of a network that is down.
    return getServerWords(error) ? false : refuse('保存失败，请稍后重试');
  }
}
