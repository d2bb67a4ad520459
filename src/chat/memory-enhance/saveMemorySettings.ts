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
import {
  convertFormToRoleFields,
  toMemorySettingsForm,
  type MemorySettingsEdits,
  type MemorySettingsForm,
} from './memorySettingsForm';

/** The min number of messages between two automatic summaries. */
const MIN_MESSAGES_BETWEEN_SUMMARIES = 10;

interface MemorySettingsToSave {
  roleId: string;
  form: MemorySettingsForm;
  edits: MemorySettingsEdits;
  /**
   * Called before the request if moderation has removed sensitive words, so that the form shows the
   * new texts even if the request fails.
   */
  onTextsCleaned: (texts: SummaryTexts) => void;
}

/**
 * The outcome of saving the settings:
 * - "saved": the settings are stored on the server and on the device.
 * - "refused": an entry is invalid, or the server has not accepted the settings. The user has seen
 *   the reason.
 * - "cancelled": the role was deleted, or the user has signed out.
 */
export type SaveMemorySettingsResult = 'saved' | 'refused' | 'cancelled';

type SummaryTexts = Pick<MemorySettingsForm, 'prompt' | 'summary'>;

/**
 * Saves the form on the server. Resolves to false if the request fails. The user has then seen the
 * reason.
 */
async function saveOnServer({ serverId }: Contact, form: MemorySettingsForm): Promise<boolean> {
  const { success, hasDeletedOnServer, error } = await updateContactToServer({
    serverId,
    updateInfo: convertFormToRoleFields(form),
  });
  if (success) return true;
  const text = hasDeletedOnServer
    ? '当前角色已在其他设备删除，请重新创建角色'
    : '更新失败,请稍后重试';
  showErrorToast(error, i18n.t(text));
  return false;
}

/**
 * Has a text moderated, and removes the sensitive words that moderation names. If moderation
 * refuses the text without naming any words, shows `errorText` and resolves to undefined.
 */
async function moderateSummaryText(text: string, errorText: string): Promise<string | undefined> {
  if (!text) return text;
  const { isApproved, hint } = await checkText(text, 'PERSONA_INPUT');
  if (isApproved) return text;
  if (hint?.length) return stripSensitiveWords(text, hint);
  toast.error(i18n.t(errorText));
  return undefined;
}

/** Has both texts moderated. Resolves to undefined if moderation refuses one of them. */
async function moderateSummaryTexts(texts: SummaryTexts): Promise<SummaryTexts | undefined> {
  const prompt = await moderateSummaryText(texts.prompt.trim(), '提示词包含敏感词，请修改后重试');
  if (prompt === undefined) return undefined;
  const summary = await moderateSummaryText(
    texts.summary.trim(),
    '总结内容包含敏感词，请修改后重试',
  );
  return summary === undefined ? undefined : { prompt, summary };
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

  const texts = await moderateSummaryTexts(form);
  if (!texts) return 'refused';
  const role = findRole();
  if (!role) return 'cancelled';
  const isSummaryCleaned = texts.summary !== form.summary.trim();
  const isPromptCleaned = texts.prompt !== form.prompt.trim();
  if (isSummaryCleaned || isPromptCleaned) onTextsCleaned(texts);
  const isSaved = await saveOnServer(role, { ...form, ...texts });
  if (!isSaved) return 'refused';

  const current = findRole();
  if (!current) return 'cancelled';
  const changes: MemorySettingsEdits = { ...edits, prompt: texts.prompt };
  if (edits.summary !== undefined || isSummaryCleaned) changes.summary = texts.summary;
  storeOnDevice(current, changes);
  return 'saved';
}

/**
 * Stores only the changed settings, and keeps the current values of all others. An automatic
 * summary may have been created during the request, and must not be overwritten.
 */
function storeOnDevice(role: Contact, changes: MemorySettingsEdits): void {
  const form = { ...toMemorySettingsForm(role), ...changes };
  updateRole(role.id, convertFormToRoleFields(form));
}

/** Sends an analytics event for each text that the user has changed. */
export function trackEditedTexts(
  form: MemorySettingsForm,
  before: Pick<MemorySettingsForm, 'prompt' | 'summary'>,
): void {
  if (form.summary !== before.summary) sensorTrack.click('edit_summary_success');
  if (form.prompt !== before.prompt) sensorTrack.click('edit_prompt_success');
}
