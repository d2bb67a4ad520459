import { stripSensitiveWords } from '@/ai';
import { showErrorToast } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { getContacts, updateRole } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { updateContactToServer } from '@/roles/contacts';
import {
  convertMemorySettingsToRoleFields,
  toMemorySettingsForm,
  type MemorySettingsEdits,
  type MemorySettingsForm,
} from './memorySettingsForm';

const MIN_MESSAGES_BETWEEN_SUMMARIES = 10;

interface MemorySettingsToSave {
  roleId: string;
  /** All settings, as the screen shows them. The server gets all of them. */
  form: MemorySettingsForm;
  /**
   * The settings that the user has changed. A summary that the user has not changed is missing
   * here, so that saving does not overwrite a newer automatic summary on the device.
   */
  edits: MemorySettingsEdits;
  /**
   * If moderation has removed sensitive words, this function is called with the new texts, before
   * they are saved. The function must show the new texts in the form.
   */
  onTextsCleaned: (texts: Pick<MemorySettingsForm, 'prompt' | 'summary'>) => void;
}

/**
 * The outcome of saving the settings:
 * - "saved": the settings are stored on the server and on the device.
 * - "refused": an entry is invalid, or the server has not accepted the settings. The user has seen
 *   the reason.
 * - "cancelled": the role was deleted, or the user has signed out.
 */
export type SaveMemorySettingsResult = 'saved' | 'refused' | 'cancelled';

/**
 * Saves the form on the server. Resolves to false if the request fails. The user has then seen the
 * reason.
 */
async function saveSettingsOnServer(
  { serverId }: Contact,
  form: MemorySettingsForm,
): Promise<boolean> {
  const { success, hasDeletedOnServer, error } = await updateContactToServer({
    serverId,
    updateInfo: convertMemorySettingsToRoleFields(form),
  });
  if (success) return true;
  const text = hasDeletedOnServer
    ? '当前角色已在其他设备删除，请重新创建角色'
    : '更新失败,请稍后重试';
  showErrorToast(error, i18n.t(text));
  return false;
}

/**
 * Has a text moderated. Resolves to the text without the sensitive words that moderation names. If
 * moderation refuses the text without naming any words, shows `errorText` and resolves to undefined.
 */
async function removeSensitiveWordsOrShowError(
  text: string,
  errorText: string,
): Promise<string | undefined> {
  if (!text) return text;
  const { isApproved, hint } = await checkText(text, 'PERSONA_INPUT');
  if (isApproved) return text;
  if (hint?.length) return stripSensitiveWords(text, hint);
  toast.error(i18n.t(errorText));
  return undefined;
}

/**
 * Saves the settings on the server, and then on the device. Rejects if moderation is unavailable.
 * Nothing is saved in that case.
 */
export async function saveMemorySettings({
  roleId,
  form,
  edits,
  onTextsCleaned,
}: MemorySettingsToSave): Promise<SaveMemorySettingsResult> {
  if (form.enabled && form.interval < MIN_MESSAGES_BETWEEN_SUMMARIES) {
    toast.error(i18n.t('每n条消息总结一次的数量不能小于10条'));
    return 'refused';
  }
  const signal = getSessionSignal();
  const findRole = () =>
    signal.aborted ? undefined : getContacts().find(({ id }) => id === roleId);

  const promptInForm = form.prompt.trim();
  const prompt = await removeSensitiveWordsOrShowError(
    promptInForm,
    '提示词包含敏感词，请修改后重试',
  );
  if (prompt === undefined) return 'refused';
  const summaryInForm = form.summary.trim();
  const summary = await removeSensitiveWordsOrShowError(
    summaryInForm,
    '总结内容包含敏感词，请修改后重试',
  );
  if (summary === undefined) return 'refused';
  const role = findRole();
  if (!role) return 'cancelled';

  const isSummaryCleaned = summary !== summaryInForm;
  if (isSummaryCleaned || prompt !== promptInForm) onTextsCleaned({ prompt, summary });
  const isSaved = await saveSettingsOnServer(role, { ...form, prompt, summary });
  if (!isSaved) return 'refused';

  const current = findRole();
  if (!current) return 'cancelled';
  // Store the prompt even if the user has not changed it. The form may have shown the default
  // prompt, which is not stored in the role yet.
  const changes: MemorySettingsEdits = { ...edits, prompt };
  if (edits.summary !== undefined || isSummaryCleaned) changes.summary = summary;
  storeSettingsOnDevice(current, changes);
  return 'saved';
}

/**
 * Stores only the changed settings, and keeps the current values of all others. An automatic
 * summary may have been created during the request, and must not be overwritten.
 */
function storeSettingsOnDevice(role: Contact, changes: MemorySettingsEdits): void {
  const form = { ...toMemorySettingsForm(role), ...changes };
  updateRole(role.id, convertMemorySettingsToRoleFields(form));
}
