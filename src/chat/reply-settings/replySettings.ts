import { DEFAULT_REPLY_LANGUAGE_CODE, getFrequencySettings } from '@/ai';
import { sensorTrack } from '@/core/analytics';
import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import {
  changeRoleOptimistically,
  showRoleChangeError,
  updateContactToServer,
} from '@/roles/contacts';
import type { SelectableReplySettings } from './replySettingOptions';

export type ReplySettings = SelectableReplySettings & Pick<Contact, 'msgRange'>;

/**
 * Returns the reply settings of a role. Missing settings get a default value, which is not stored.
 */
export function getReplySettings(role: Contact): ReplySettings {
  const { stickersFrequency, pokeFrequency } = getFrequencySettings(role);
  return {
    stickersFrequency,
    pokeFrequency,
    momentFrequency: role.momentFrequency ?? 'sometimes',
    disableActionDescription: role.disableActionDescription ?? true,
    allowTransfer: role.allowTransfer ?? true,
    languageCode: role.languageCode ?? DEFAULT_REPLY_LANGUAGE_CODE,
    msgRange: role.msgRange,
  };
}

function trackSavedSetting({ id, name }: Contact, change: Partial<ReplySettings>): void {
  const { languageCode, allowTransfer } = change;
  const track = (content: string, title: string) =>
    sensorTrack.click('edit_settings_click', {
      content_info: { content, title },
      page_info: { id, title: name, type: 'ROLE' },
    });
  if (languageCode !== undefined) track(languageCode, 'language');
  if (allowTransfer !== undefined) track(allowTransfer ? 'on' : 'off', 'transfer');
}

async function sendSettingChange(role: Contact, change: Partial<ReplySettings>): Promise<void> {
  const result = await updateContactToServer({
    serverId: role.serverId,
    updateInfo: change,
  });
  if (!result.success) throw new Error('The setting is not saved', { cause: result.error });
  trackSavedSetting(role, change);
}

/**
 * Updates a reply setting of a role optimistically. If the server refuses the change, restores the
 * old value and shows a toast. Never rejects.
 */
export async function saveReplySetting<Field extends keyof ReplySettings>(
  role: Contact,
  field: Field,
  value: ReplySettings[Field],
): Promise<void> {
  // The cast is necessary, because TypeScript does not infer the exact field from a computed
  // property name.
  const change = { [field]: value } as Pick<ReplySettings, Field>;
  try {
    await changeRoleOptimistically(role.id, change, () => sendSettingChange(role, change));
  } catch (error) {
    showRoleChangeError(error, i18n.t('保存失败，请稍后重试'));
  }
}
