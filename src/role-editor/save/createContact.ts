import { sensorTrack } from '@/core/analytics';
import { i18n } from '@/core/i18n';
import {
  addRoleWithGreeting,
  convertContactToClient,
  getContactDefaultValues,
  pickBotSettings,
} from '@/roles/contacts';
import type { RoleEditorSettings } from '../rules';

/**
 * Creates a role from the form. Never rejects. If the role cannot be created, shows an error toast
 * and resolves to false.
 */
export async function createContact(settings: RoleEditorSettings): Promise<boolean> {
  const role = await addRoleWithGreeting({
    // The default values also contain the app's current language, which the new role speaks.
    contact: { ...getContactDefaultValues(), ...settings },
    greeting: settings.greeting,
    getServerFields: (bot) => pickBotSettings(convertContactToClient(bot)),
    failureText: i18n.t('创建失败,请稍后重试'),
  });
  if (!role) return false;
  sensorTrack.click('create_role_success', {
    content_info: { id: role.serverId, title: settings.name, type: 'ROLE' },
    event_info: { current_page_name: 'CREATE_CHAT_CHARACTER' },
  });
  return true;
}
