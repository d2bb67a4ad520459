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
  toMemorySettingsFormValues,
  type MemorySettingsEdits,
  type MemorySettingsFormValues,
} from './memorySettingsForm';

const MIN_MESSAGES_BETWEEN_SUMMARIES = 10;

interface MemorySettingsToSave {
  roleId: string;
  /** All settings, as the screen shows them. */
  form: MemorySettingsFormValues;
  edits: MemorySettingsEdits;
  /**
   * If moderation has removed sensitive words, this function is called with the new texts, before
   * they are saved. The function must show the new texts in the form.
   */
  onTextsCleaned: (texts: ModeratedTexts) => void;
}

type ModeratedTexts = Pick<MemorySettingsFormValues, 'prompt' | 'summary'>;

/**
 * "failed" means that the user has already seen an error message. "cancelled" means that the role
 * was deleted or the user has signed out.
 */
export type SaveMemorySettingsResult = 'saved' | 'failed' | 'cancelled';

/**
 * Saves the settings on the server, except the prompt and the summary, which stay on this device.
 * If this fails, shows the reason and resolves to false.
 */
async function saveSettingsOnServer(
  { serverId }: Contact,
  form: MemorySettingsFormValues,
): Promise<boolean> {
  const result = await updateContactToServer({
    serverId,
    updateInfo: convertMemorySettingsToRoleFields(form),
  });
  if (result.success) return true;
  const text = result.hasDeletedOnServer
    ? '当前角色已在其他设备删除，请重新创建角色'
    : '更新失败,请稍后重试';
  showErrorToast(result.error, i18n.t(text));
  return false;
}

/**
 * Sends a text to moderation. Resolves to the text without the sensitive words that moderation has
 * found. If moderation refuses the text without naming any words, shows `errorText` and resolves to
 * undefined.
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

/** Saves the settings on the server, and then on the device. Never rejects. */
export async function saveMemorySettings(
  settings: MemorySettingsToSave,
): Promise<SaveMemorySettingsResult> {
  const { enabled, interval } = settings.form;
  if (enabled && interval < MIN_MESSAGES_BETWEEN_SUMMARIES) {
    toast.error(i18n.t('每n条消息总结一次的数量不能小于10条'));
    return 'failed';
  }
  try {
    return await moderateAndSave(settings);
  } catch (error) {
    showErrorToast(error, i18n.t('保存失败,请稍后重试'));
    return 'failed';
  }
}

async function moderateAndSave({
  roleId,
  form,
  edits,
  onTextsCleaned,
}: MemorySettingsToSave): Promise<SaveMemorySettingsResult> {
  const signal = getSessionSignal();
  const findRole = () =>
    signal.aborted ? undefined : getContacts().find(({ id }) => id === roleId);

  const texts: ModeratedTexts = { prompt: form.prompt.trim(), summary: form.summary.trim() };
  const prompt = await removeSensitiveWordsOrShowError(
    texts.prompt,
    '提示词包含敏感词，请修改后重试',
  );
  if (prompt === undefined) return 'failed';
  const summary = await removeSensitiveWordsOrShowError(
    texts.summary,
    '总结内容包含敏感词，请修改后重试',
  );
  if (summary === undefined) return 'failed';
  const role = findRole();
  if (!role) return 'cancelled';

  const isSummaryCleaned = summary !== texts.summary;
  if (isSummaryCleaned || prompt !== texts.prompt) onTextsCleaned({ prompt, summary });
  const isSaved = await saveSettingsOnServer(role, form);
  if (!isSaved) return 'failed';

  const current = findRole();
  if (!current) return 'cancelled';
  // Store the prompt even if the user has not changed it. The form may have shown the default
  // prompt, which is not stored in the role yet.
  const changes: MemorySettingsEdits = { ...edits, prompt };
  // Store the summary only if the user or moderation has changed it. Otherwise, it could replace a
  // newer automatic summary that was created during the requests.
  if (edits.summary !== undefined || isSummaryCleaned) changes.summary = summary;
  const newSettings = { ...toMemorySettingsFormValues(current), ...changes };
  updateRole(roleId, convertMemorySettingsToRoleFields(newSettings));
  return 'saved';
}
