import { stripSensitiveWords } from '@/ai';
import { sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { getContacts, updateRole } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { updateContactToServer } from '@/roles/contacts';
import { toEnhanceForm, toRoleFields, type EnhanceEdits, type EnhanceForm } from './enhanceForm';

/** The minimum number of messages between two automatic summaries. */
const MIN_INTERVAL = 10;

interface EnhancementToSave {
  roleId: string;
  form: EnhanceForm;
  edits: EnhanceEdits;
  /** Called if moderation has removed sensitive words. The form must then show the new texts. */
  onTextsCleaned: (texts: SummaryTexts) => void;
}

type SummaryTexts = Pick<EnhanceForm, 'prompt' | 'summary'>;

/**
 * Saves the form on the server. Resolves to false if that fails, after showing the reason to the
 * user.
 */
async function saveOnServer({ serverId }: Contact, form: EnhanceForm): Promise<boolean> {
  const { success, hasDeletedOnServer, error } = await updateContactToServer({
    serverId,
    updateInfo: toRoleFields(form),
  });
  if (success) return true;
  const text = hasDeletedOnServer
    ? '当前角色已在其他设备删除，请重新创建角色'
    : '更新失败,请稍后重试';
  showErrorToast(error, i18n.t(text));
  return false;
}

/**
 * Has a text moderated, and removes the sensitive words that moderation names. If the text is
 * refused without naming any words, shows `errorText` and resolves to undefined.
 */
async function cleanText(text: string, errorText: string): Promise<string | undefined> {
  if (!text) return text;
  const { isApproved, hint } = await checkText(text, 'PERSONA_INPUT');
  if (isApproved) return text;
  if (hint?.length) return stripSensitiveWords(text, hint);
  toast.error(i18n.t(errorText));
  return undefined;
}

/** Cleans both texts. Resolves to undefined if one of them is refused. */
async function cleanTexts(texts: SummaryTexts): Promise<SummaryTexts | undefined> {
  const prompt = await cleanText(texts.prompt.trim(), '提示词包含敏感词，请修改后重试');
  if (prompt === undefined) return undefined;
  const summary = await cleanText(texts.summary.trim(), '总结内容包含敏感词，请修改后重试');
  return summary === undefined ? undefined : { prompt, summary };
}

/**
 * Saves the settings on the server, and then on the device. Resolves to false if nothing was saved.
 * In most cases, the user has then seen the reason. Rejects if moderation cannot be reached.
 */
export async function saveEnhancement({
  roleId,
  form,
  edits,
  onTextsCleaned,
}: EnhancementToSave): Promise<boolean> {
  if (form.enabled && form.interval < MIN_INTERVAL) {
    toast.error(i18n.t('每n条消息总结一次的数量不能小于10条'));
    return false;
  }
  const signal = getSessionSignal();
  const findRole = () =>
    signal.aborted ? undefined : getContacts().find(({ id }) => id === roleId);

  const texts = await cleanTexts(form);
  const role = findRole();
  if (!texts || !role) return false;
  const isSummaryCleaned = texts.summary !== form.summary.trim();
  const isPromptCleaned = texts.prompt !== form.prompt.trim();
  if (isSummaryCleaned || isPromptCleaned) onTextsCleaned(texts);
  const isSaved = await saveOnServer(role, { ...form, ...texts });
  if (!isSaved) return false;

  const current = findRole();
  if (!current) return false;
  const saved = { ...toEnhanceForm(current), ...edits, prompt: texts.prompt };
  // Do not overwrite the role's summary unless the user has edited it, since an automatic summary
  // may have been added meanwhile.
  if (edits.summary !== undefined || isSummaryCleaned) saved.summary = texts.summary;
  updateRole(roleId, toRoleFields(saved));
  return true;
}

/** Sends analytics events about the texts that the user has changed. */
export function trackEditedTexts(
  form: EnhanceForm,
  before: Pick<EnhanceForm, 'prompt' | 'summary'>,
): void {
  if (form.summary !== before.summary) sensorTrack.click('edit_summary_success');
  if (form.prompt !== before.prompt) sensorTrack.click('edit_prompt_success');
}
