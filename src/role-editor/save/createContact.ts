import { sensorTrack } from '@/core/analytics';
import { getServerTime } from '@/core/api/serverTime';
import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import {
  addRoleWithGreeting,
  convertContactToClient,
  createLastMessageFields,
  getContactDefaultValues,
  pickBotSettings,
} from '@/roles/contacts';
import type { RoleEditorSettings } from '../rules';

function buildNewRole(record: RoleEditorSettings, now: number): Contact {
  const defaults = getContactDefaultValues();
  return {
    ...defaults,
    lastMessageTime: now,
    ...record,
    // A new role always speaks the app's current language.
    languageCode: defaults.languageCode,
    ...createLastMessageFields(record.greeting, now),
  };
}

/**
 * Creates a role from the form. Never rejects. If the role cannot be created, shows an error toast
 * and resolves to false.
 */
export async function createContact(record: RoleEditorSettings): Promise<boolean> {
  const now = getServerTime();
  const created = await addRoleWithGreeting({
    contact: buildNewRole(record, now),
    greeting: { text: record.greeting, time: now },
    getServerFields: (bot) => pickBotSettings(convertContactToClient(bot)),
    failureText: i18n.t('创建失败,请稍后重试'),
  });
  if (!created) return false;
  sensorTrack.click('create_role_success', {
    content_info: { id: created.serverId, title: record.name, type: 'ROLE' },
    event_info: { current_page_name: 'CREATE_CHAT_CHARACTER' },
  });
  return true;
}
