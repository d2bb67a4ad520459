import { sensorTrack } from '@/core/analytics';
import { getServerTime } from '@/core/api/serverTime';
import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import {
  addRoleWithGreeting,
  convertContactToClient,
  createLastMessageFields,
  getContactDefaultValues,
  pickPlazaRolePublicFields,
  withPlazaCreateUserDefaults,
} from '@/roles';

export interface CreateContactOptions {
  /** Whether the user adds the role during the sign-up. */
  isRegister?: boolean;
}

/** Builds the new role from the public fields of its source and the user's default settings. */
function buildRoleCopy(candidate: Contact, now: number): Contact {
  return {
    ...pickPlazaRolePublicFields(candidate),
    ...getContactDefaultValues(),
    id: candidate.id,
    name: candidate.name,
    templateId: candidate.templateId,
    creationMode: 'basic',
    lastMessageTime: now,
    ...createLastMessageFields(candidate.greeting, now),
  };
}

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
 * Copies a discovered role to the user's own roles. Resolves to whether the copy was created. Never
 * rejects: after a failure, shows a toast and resolves to false.
 */
export async function createContact(
  candidate: Contact,
  { isRegister }: CreateContactOptions = {},
): Promise<boolean> {
  const now = getServerTime();
  const contact = buildRoleCopy(candidate, now);
  const isCreated = await addRoleWithGreeting({
    contact,
    greeting: { text: contact.lastMessage, time: now },
    getServerFields: (bot) => withPlazaCreateUserDefaults(convertContactToClient(bot)),
    failureText: i18n.t('添加角色失败，请稍后重试'),
  });
  if (!isCreated) return false;
  trackRoleCreated(candidate, isRegister);
  return true;
}
