import { stripSensitiveWords } from '@/ai';
import { showErrorToast } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { getContacts, updateRole } from '@/core/state';
import { toast } from '@/platform/toast';
import { showRoleChangeError, updateContactToServer } from '@/roles/contacts';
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
  /** The settings that the user has changed. */
  edits: MemorySettingsEdits;
}

interface SaveMemorySettingsResult {
  isSaved: boolean;
  /** The texts from which moderation has removed sensitive words. The form must show them. */
  cleanedTexts?: MemorySettingsEdits;
}

const NOT_SAVED: SaveMemorySettingsResult = { isSaved: false };

/** Saves the settings on the server, and then on the device. Shows its errors and never rejects. */
export async function saveMemorySettings(
  settings: MemorySettingsToSave,
): Promise<SaveMemorySettingsResult> {
  const { enabled, interval } = settings.form;
  if (enabled && interval < MIN_MESSAGES_BETWEEN_SUMMARIES) {
    toast.error(i18n.t('每n条消息总结一次的数量不能小于10条'));
    return NOT_SAVED;
  }
  try {
    return await moderateAndSave(settings);
  } catch (error) {
    showErrorToast(error, i18n.t('保存失败,请稍后重试'));
    return NOT_SAVED;
  }
}

async function moderateAndSave({
  roleId,
  form,
  edits,
}: MemorySettingsToSave): Promise<SaveMemorySettingsResult> {
  const signal = getSessionSignal();
  const findRole = () =>
    signal.aborted ? undefined : getContacts().find(({ id }) => id === roleId);

  const prompt = await removeSensitiveWords(form.prompt.trim(), '提示词包含敏感词，请修改后重试');
  if (prompt === undefined) return NOT_SAVED;
  const summary = await removeSensitiveWords(
    form.summary.trim(),
    '总结内容包含敏感词，请修改后重试',
  );
  if (summary === undefined) return NOT_SAVED;
  const cleanedTexts: MemorySettingsEdits = {};
  if (prompt !== form.prompt.trim()) cleanedTexts.prompt = prompt;
  if (summary !== form.summary.trim()) cleanedTexts.summary = summary;

  const role = findRole();
  if (!role) return NOT_SAVED;
  const { enabled, interval, memoryCount } = form;
  const result = await updateContactToServer({
    serverId: role.serverId,
    // Do not send the prompt and the summary, which are stored only on this device.
    updateInfo: { memoryCount, autoSummary: { enabled, interval } },
  });
  if (!result.success) {
    showRoleChangeError(result.error, i18n.t('更新失败,请稍后重试'));
    return { isSaved: false, cleanedTexts };
  }

  const current = findRole();
  if (!current) return NOT_SAVED;
  const newSettings = { ...toMemorySettingsFormValues(current), ...edits };
  // Store the prompt even if the user has not changed it. The form may have shown the default
  // prompt, which is not stored in the role yet.
  newSettings.prompt = prompt;
  // Store the summary only if the user or moderation has changed it. Otherwise, it could replace a
  // newer automatic summary that was created during the requests.
  const isSummaryChanged = edits.summary !== undefined || cleanedTexts.summary !== undefined;
  if (isSummaryChanged) newSettings.summary = summary;
  updateRole(roleId, convertMemorySettingsToRoleFields(newSettings));
  return { isSaved: true, cleanedTexts };
}

/**
 * Removes the words from a text that moderation refuses. If moderation refuses the text without
 * naming any words, shows `errorText` and resolves to undefined.
 */
async function removeSensitiveWords(text: string, errorText: string): Promise<string | undefined> {
  if (!text) return text;
  const { isApproved, hint } = await checkText(text, 'PERSONA_INPUT');
  if (isApproved) return text;
  if (hint?.length) return stripSensitiveWords(text, hint);
  toast.error(i18n.t(errorText));
  return undefined;
}
