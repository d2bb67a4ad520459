import { sensorTrack } from '@/core/analytics';
import { tellOnce } from '@/core/api';
import { startSessionWork } from '@/core/events';
import { i18n } from '@/core/i18n';
import { changeRole } from '@/core/state';
import type { Contact } from '@/model';
import { updateContactToServer } from '@/roles/contacts';
import type { ReplyForm } from './choices';

export type ReplySettings = ReplyForm & Pick<Contact, 'msgRange'>;

/** A setting whose choices the server has not all answered yet. */
interface Waiting {
  /** What it has taken last. */
  confirmed: Partial<Contact>;
  newest: Partial<Contact>;
}

const waiting = new Map<string, Waiting>();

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
  const { id, serverId } = role;
  const { isOutlived } = startSessionWork();
  const choice = { [field]: value };
  const key = `${id} ${field}`;
  const setting = waiting.get(key) ?? { confirmed: { [field]: role[field] }, newest: choice };
  setting.newest = choice;
  waiting.set(key, setting);
  changeRole(id, choice);

  const { success, hasDeletedOnServer, error } = await updateContactToServer({
    serverId,
    updateInfo: choice,
  });
  const isNewest = setting.newest === choice;
  if (isNewest) waiting.delete(key);
  if (isOutlived()) return;
  if (success) {
    setting.confirmed = choice;
    trackSaved(role, choice);
  } else {
    const words = hasDeletedOnServer
      ? '当前角色已在其他设备删除，请重新创建角色'
      : '保存失败，请稍后重试';
    tellOnce(error, i18n.t(words));
  }
  // The roles may have been read from the server meanwhile, without this choice.
  if (isNewest) changeRole(id, setting.confirmed);
}
