import { sensorTrack } from '@/core/analytics';
import { tellOnce } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { setContacts } from '@/core/state';
import type { Contact } from '@/model';
import {
  convertContactToClient,
  createGreetedRole,
  fetchCidByServerId,
  getContactDefaultValues,
  greetingPreview,
  pickPlazaRolePublicFields,
  withPlazaCreateUserDefaults,
} from '@/roles';

export interface CreateContactOptions {
  /** The role's page is shown to somebody who is signing up. */
  isRegister?: boolean;
}

/** The new role as it goes to the server: the public part of its source, and the user's defaults. */
function buildRecord(candidate: Contact): Contact {
  const lastMessageTime = getServerTime();
  return {
    ...pickPlazaRolePublicFields(candidate),
    ...getContactDefaultValues(),
    id: candidate.id,
    name: candidate.name,
    templateId: candidate.templateId,
    creationMode: 'basic',
    lastMessageTime,
    ...greetingPreview(candidate.greeting, lastMessageTime),
  };
}

function trackCreated({ id, name, templateId }: Contact, isRegister?: boolean): void {
  const template = templateId && { id: templateId, type: 'TEMPLATE' };
  const page = 'DEFAULT_CHARACTER_DETAIL';
  sensorTrack.click('create_role_success', {
    content_info: { id, title: name, type: 'ROLE' },
    ...(template && {
      content_add_info: template,
      page_info: { ...template, title: name },
    }),
    event_info: { current_page_name: isRegister ? `GUIDE_${page}` : page },
  });
  sensorTrack.clearCreateRoleSessionId();
}

/**
 * Makes a discovered role one of the user's own. Answers whether it is, and the user reads
 * why not. A role that arrives after its user has signed out is left to the server, which has it
 * for the next sign-in.
 */
export async function createContact(
  candidate: Contact,
  { isRegister }: CreateContactOptions = {},
): Promise<boolean> {
  const signal = getSessionSignal();
  const record = buildRecord(candidate);
  const greeting = { text: record.lastMessage, time: record.lastMessageTime ?? getServerTime() };
  const bot = await createGreetedRole(record, greeting).catch((error: unknown) => {
    if (!signal.aborted) tellOnce(error, i18n.t('添加角色失败，请稍后重试'));
  });
  if (!bot || signal.aborted) return false;

  const cid = await fetchCidByServerId(bot.id);
  if (signal.aborted) return false;
  const created = withPlazaCreateUserDefaults(convertContactToClient(bot));
  const contact = { ...record, ...created, id: record.id, serverId: bot.id, ...(cid && { cid }) };
  // After a lost answer the role may have come with the list of the server's roles already.
  setContacts((contacts) => [contact, ...contacts.filter(({ id }) => id !== record.id)]);
  trackCreated(candidate, isRegister);
  return true;
}
