import { getFrequencySettings } from '@/ai';
import { sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import { changeRoleOptimistically, updateContactToServer } from '@/roles/contacts';
import type { ReplyChoices } from './choices';

export type ReplySettings = ReplyChoices & Pick<Contact, 'msgRange'>;

/** Returns a role's reply settings for display, with defaults that are not stored in the role. */
export const readReplySettings = (role: Contact): ReplySettings => ({
  ...getFrequencySettings(role),
  momentFrequency: role.momentFrequency ?? 'sometimes',
  disableActionDescription: role.disableActionDescription ?? true,
  allowTransfer: role.allowTransfer ?? true,
  languageCode: role.languageCode ?? 'zh-TW',
  msgRange: role.msgRange,
});

/** Another device has deleted the role on the server. */
class RoleDeletedError extends Error {}

function trackSaved({ id, name }: Contact, change: Partial<ReplySettings>): void {
  const { languageCode, allowTransfer } = change;
  const track = (content: string, title: string) =>
    sensorTrack.click('edit_settings_click', {
      content_info: { content, title },
      page_info: { id, title: name, type: 'ROLE' },
    });
  if (languageCode !== undefined) track(languageCode, 'language');
  if (allowTransfer !== undefined) track(allowTransfer ? 'on' : 'off', 'transfer');
}

async function sendChange(role: Contact, change: Partial<ReplySettings>): Promise<void> {
  const { success, hasDeletedOnServer, error } = await updateContactToServer({
    serverId: role.serverId,
    updateInfo: change,
  });
  if (hasDeletedOnServer) throw new RoleDeletedError('The role is deleted', { cause: error });
  if (!success) throw new Error('The setting is not saved', { cause: error });
  trackSaved(role, change);
}

/**
 * Changes a reply setting of a role with an optimistic update. If the server refuses the change,
 * the old value and a toast appear. Never rejects.
 */
export async function saveReplySetting<Field extends keyof ReplySettings>(
  role: Contact,
  field: Field,
  value: ReplySettings[Field],
): Promise<void> {
  const change = { [field]: value };
  try {
    await changeRoleOptimistically(role.id, change, () => sendChange(role, change));
  } catch (error) {
    const messageKey =
      error instanceof RoleDeletedError
        ? '当前角色已在其他设备删除，请重新创建角色'
        : '保存失败，请稍后重试';
    showErrorToast(error, i18n.t(messageKey));
  }
}
