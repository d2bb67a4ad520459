import { showErrorToast } from '@/core/api';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { getGroupById } from '@/core/state';
import { toast } from '@/platform/toast';
import { changeGroupOptimistically } from '../records/changeGroupOptimistically';
import { renameGroup } from '../records/groupApi';

class RefusedNameError extends Error {}

async function sendGroupName(groupId: string, name: string): Promise<void> {
  const signal = getSessionSignal();
  const { isApproved } = await rejectIfAborted(signal, checkText(name, 'NICKNAME_INPUT'));
  if (!isApproved) throw new RefusedNameError();
  const cid = getGroupById(groupId)?.cid;
  if (cid) await rejectIfAborted(signal, renameGroup(cid, name));
}

/**
 * Renames a group immediately, and reverts the name if the server refuses it. Shows the result to
 * the user. Resolves to false if the user has to choose another name.
 */
export async function saveGroupName(groupId: string, name: string): Promise<boolean> {
  try {
    const result = await changeGroupOptimistically(groupId, { name }, () =>
      sendGroupName(groupId, name),
    );
    if (result === 'saved') toast.success(i18n.t('保存成功'));
    return true;
  } catch (error) {
    if (error instanceof RefusedNameError) toast.error(i18n.t('群名称需要调整'));
    else showErrorToast(error, i18n.t('更换失败，请稍后重试'));
    return false;
  }
}
