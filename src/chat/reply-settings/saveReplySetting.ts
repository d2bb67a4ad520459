import { sensorTrack } from '@/core/analytics';
import { tellOnce } from '@/core/api';
import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import { changeRoleAtOnce, updateContactToServer } from '@/roles/contacts';
import type { ReplyForm } from './choices';

export type ReplySettings = ReplyForm & Pick<Contact, 'msgRange'>;

function trackSaved({ id, name }: Contact, saved: Partial<ReplySettings>): void {
  const { languageCode, allowTransfer } = saved;
  const track = (content: string, title: string) =>
    sensorTrack.click('edit_settings_click', {
      content_info: { content, title },
      page_info: { id, title: name, type: 'ROLE' },
    });
  if (languageCode !== undefined) track(languageCode, 'language');
  if (allowTransfer !== undefined) track(allowTransfer ? 'on' : 'off', 'transfer');
}

/** Changes how a role replies: here at once, and back again when the server does not take it. */
export async function saveReplySetting<Field extends keyof ReplySettings>(
  role: Contact,
  field: Field,
  value: ReplySettings[Field],
): Promise<void> {
  const choice = { [field]: value };
  let isDeleted = false;
  try {
    await changeRoleAtOnce(role.id, choice, async () => {
      const { serverId } = role;
      const result = await updateContactToServer({ serverId, updateInfo: choice });
      isDeleted = !!result.hasDeletedOnServer;
      if (!result.success) throw new Error('The setting is not saved', { cause: result.error });
      trackSaved(role, choice);
    });
  } catch (error) {
    const words = isDeleted ? '当前角色已在其他设备删除，请重新创建角色' : '保存失败，请稍后重试';
    tellOnce(error, i18n.t(words));
  }
}
