import { sensorTrack } from '@/core/analytics';
import { tellOnce } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { i18n } from '@/core/i18n';
import { setContacts } from '@/core/state';
import type { Contact } from '@/model';
import {
  convertContactToClient,
  createGreetedRole,
  fetchCidByServerId,
  getContactDefaultValues,
  greetingPreview,
  pickBotSettings,
} from '@/roles/contacts';
import type { RoleEditorSettings } from '../rules';
import { watchSession } from './watchSession';

function buildContact(record: RoleEditorSettings, now: number): Contact {
  const defaults = getContactDefaultValues();
  return {
    ...defaults,
    lastMessageTime: now,
    ...record,
    languageCode: defaults.languageCode,
    ...greetingPreview(record.greeting, now),
  };
}

/**
 * Puts a new role on the server and at the head of the chats, where it says its greeting. Answers
 * whether it did, and the user reads why not.
 */
export async function createContact(record: RoleEditorSettings): Promise<boolean> {
  const isSessionOver = watchSession();
  const now = getServerTime();
  const contact = buildContact(record, now);
  const greeting = { text: record.greeting, time: now };
  const bot = await createGreetedRole(contact, greeting).catch((error: unknown) => {
    if (!isSessionOver()) tellOnce(error, i18n.t('创建失败,请稍后重试'));
  });
  if (!bot || isSessionOver()) return false;

  const cid = await fetchCidByServerId(bot.id);
  if (isSessionOver()) return false;
  const created: Contact = {
    ...contact,
    ...pickBotSettings(convertContactToClient(bot)),
    id: record.id,
    serverId: bot.id,
    ...(cid && { cid }),
  };
  // After a lost answer the role may have come with the list of the server's roles already.
  setContacts((contacts) => [created, ...contacts.filter(({ id }) => id !== record.id)]);

  sensorTrack.click('create_role_success', {
    content_info: { id: bot.id, title: record.name, type: 'ROLE' },
    event_info: { current_page_name: 'CREATE_CHAT_CHARACTER' },
  });
  return true;
}
