import { sensorTrack } from '@/core/analytics';
import { tellOnce } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { changeRole, getContacts } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { updateContactToServer } from '@/roles/contacts';
import { checkTexts } from './checkTexts';
import { readForm, toRoleFields, type EnhanceEdits, type EnhanceForm } from './enhanceForm';

const LEAST_INTERVAL = 10;

interface Enhancement {
  roleId: string;
  form: EnhanceForm;
  edits: EnhanceEdits;
  /** Hears of texts that lost words. */
  onClean: (texts: Pick<EnhanceForm, 'prompt' | 'summary'>) => void;
}

async function tellServer({ serverId }: Contact, form: EnhanceForm): Promise<boolean> {
  const { success, hasDeletedOnServer, error } = await updateContactToServer({
    serverId,
    updateInfo: toRoleFields(form),
  });
  if (success) return true;
  const words = hasDeletedOnServer
    ? '当前角色已在其他设备删除，请重新创建角色'
    : '更新失败,请稍后重试';
  tellOnce(error, i18n.t(words));
  return false;
}

/** Answers true once the server and the role have the form. The user reads why it is false. */
export async function saveEnhancement({
  roleId,
  form,
  edits,
  onClean,
}: Enhancement): Promise<boolean> {
  if (form.enabled && form.interval < LEAST_INTERVAL) {
    toast.error(i18n.t('每n条消息总结一次的数量不能小于10条'));
    return false;
  }
  const signal = getSessionSignal();
  const findRole = () =>
    signal.aborted ? undefined : getContacts().find(({ id }) => id === roleId);

  const texts = await checkTexts(form);
  const role = findRole();
  if (!texts || !role) return false;
  const isSummaryCleaned = texts.summary !== form.summary.trim();
  if (isSummaryCleaned || texts.prompt !== form.prompt.trim()) onClean(texts);
  if (!(await tellServer(role, { ...form, ...texts }))) return false;

  const current = findRole();
  if (!current) return false;
  const saved = { ...readForm(current), ...edits, prompt: texts.prompt };
  // Otherwise it is left, since an automatic summary may have ended meanwhile.
  if (edits.summary !== undefined || isSummaryCleaned) saved.summary = texts.summary;
  changeRole(roleId, toRoleFields(saved));
  return true;
}

/** Which texts the user has written anew, against those that were there before. */
export function trackWritten(
  form: EnhanceForm,
  before: Pick<EnhanceForm, 'prompt' | 'summary'>,
): void {
  if (form.summary !== before.summary) sensorTrack.click('edit_summary_success');
  if (form.prompt !== before.prompt) sensorTrack.click('edit_prompt_success');
}
