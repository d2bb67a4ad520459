import { sensorTrack } from '@/core/analytics';
import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import {
  addRoleWithGreeting,
  convertContactToClient,
  getContactDefaultValues,
  pickPlazaRolePublicFields,
  withPlazaCreateUserDefaults,
} from '@/roles';

export interface CreateContactOptions {
  /** Whether the user adds the role during sign-up. */
  isRegister?: boolean;
}

/**
 * Keeps only the public fields of the role, and replaces the creator's settings with the default
 * settings.
 */
const resetCreatorSettings = (role: Contact): Contact => ({
  ...pickPlazaRolePublicFields(role),
  ...getContactDefaultValues(),
  id: role.id,
  name: role.name,
  templateId: role.templateId,
  creationMode: 'basic',
});

function trackRoleCreated({ id, name, templateId }: Contact, isRegister?: boolean): void {
  const template = templateId ? { id: templateId, type: 'TEMPLATE' } : undefined;
  const page = 'DEFAULT_CHARACTER_DETAIL';
  sensorTrack.click('create_role_success', {
    content_info: { id, title: name, type: 'ROLE' },
    content_add_info: template,
    page_info: template ? { ...template, title: name } : undefined,
    event_info: { current_page_name: isRegister ? `GUIDE_${page}` : page },
  });
  sensorTrack.clearCreateRoleSessionId();
}

/**
 * Creates the user's copy of a discovered role on the server, and adds it to the user's own roles.
 * Resolves to whether the role was created. Never rejects: after a failure, shows a toast and
 * resolves to false.
 */
export async function createContact(
  role: Contact,
  { isRegister }: CreateContactOptions = {},
): Promise<boolean> {
  const isCreated = await addRoleWithGreeting({
    contact: resetCreatorSettings(role),
    greeting: role.greeting,
    // The fields from the server overwrite the fields of `contact`, so they must contain the
    // default chat settings, too.
    getServerFields: (bot) => withPlazaCreateUserDefaults(convertContactToClient(bot)),
    failureText: i18n.t('添加角色失败，请稍后重试'),
  });
  if (!isCreated) return false;
  trackRoleCreated(role, isRegister);
  return true;
}
