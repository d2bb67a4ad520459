import { sensorTrack } from '@/core/analytics';
import { setContacts } from '@/core/state';
import type { Contact } from '@/model';
import {
  convertContactToClient,
  createContactToServer,
  fetchCidByServerId,
  getContactDefaultValues,
  greetingPreview,
  pickPlazaRolePublicFields,
  storeGreeting,
  withPlazaCreateUserDefaults,
} from '@/roles';

/** The new role as it goes to the server: the public part of its source, and the user's defaults. */
function buildRecord(candidate: Contact): Contact {
  const lastMessageTime = Date.now();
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

function trackCreated({ id, name, templateId }: Contact): void {
  const template = templateId && { id: templateId, type: 'TEMPLATE' };
  sensorTrack.click('create_role_success', {
    content_info: { id, title: name, type: 'ROLE' },
    ...(template && {
      content_add_info: template,
      page_info: { ...template, title: name },
    }),
    event_info: { current_page_name: 'DEFAULT_CHARACTER_DETAIL' },
  });
  sensorTrack.clearCreateRoleSessionId();
}

/** Makes a discovered role one of the user's own. Answers whether the server took it. */
export async function createContact(candidate: Contact): Promise<boolean> {
  const record = buildRecord(candidate);
  const bot = await createContactToServer(record);
  if (!bot) return false;

  const created = withPlazaCreateUserDefaults(convertContactToClient(bot));
  const cid = await fetchCidByServerId(bot.id);
  const contact = { ...record, ...created, id: record.id, serverId: bot.id, ...(cid && { cid }) };
  setContacts((contacts) => [contact, ...contacts]);
  await storeGreeting(record.id, record.lastMessage, record.lastMessageTime ?? Date.now());
  trackCreated(candidate);
  return true;
}
