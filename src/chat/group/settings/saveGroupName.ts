import { tellOnce } from '@/core/api';
import { inTurn, startSessionWork } from '@/core/events';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { getGroupById } from '@/core/state';
import { toast } from '@/platform/toast';
import { changeGroup } from '../records/changeGroup';
import { renameGroup } from '../records/groupApi';

/** The newest name of a group, while the server may still refuse it, and the last that it took. */
const changes = new Map<string, { wanted: string; saved: string }>();

/** Answers whether the name may be used. The user is told why not. */
async function send(groupId: string, name: string): Promise<boolean> {
  const { during } = startSessionWork();
  const { isApproved } = await during(checkText(name, 'NICKNAME_INPUT'));
  const cid = getGroupById(groupId)?.cid;
  if (isApproved && cid) await during(renameGroup(cid, name));
  return isApproved;
}

/**
 * Gives a group another name, which shows at once and is taken back when it cannot be saved. Answers
 * false when the user has to choose another one.
 */
export async function saveGroupName(groupId: string, name: string): Promise<boolean> {
  const { isOutlived } = startSessionWork();
  const change = changes.get(groupId) ?? { wanted: '', saved: getGroupById(groupId)?.name ?? '' };
  change.wanted = name;
  changes.set(groupId, change);
  changeGroup(groupId, { name, updatedAt: Date.now() });

  let tellFailure: (() => void) | undefined;
  try {
    if (await inTurn(`group-name ${groupId}`, () => send(groupId, name))) change.saved = name;
    else tellFailure = () => void toast.error(i18n.t('群名称需要调整'));
  } catch (error) {
    tellFailure = () => tellOnce(error, i18n.t('更换失败，请稍后重试'));
  }
  // A newer name is on its way.
  if (change.wanted !== name) return true;
  changes.delete(groupId);
  if (isOutlived()) return true;
  // What was read from the server meanwhile may have had the old one.
  changeGroup(groupId, { name: change.saved });
  if (!tellFailure) toast.success(i18n.t('保存成功'));
  tellFailure?.();
  return !tellFailure;
}
