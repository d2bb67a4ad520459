import { sensorTrack } from '@/core/analytics';
import { reportError } from '@/core/diagnostics';
import { setContacts } from '@/core/state';
import type { Contact, LastMessageInfo } from '@/model';
import { createId } from '@/platform/ids';
import {
  convertContactToClient,
  createContactToServer,
  getContactDefaultValues,
  pickPlazaRolePublicFields,
  withPlazaCreateUserDefaults,
} from '@/roles';
import { MessageRepository } from '@/store';
import { batchImportMessages } from '@/store/sync';

/** The new role as it goes to the server: the public part of its source, and the user's defaults. */
function buildRecord(candidate: Contact): Contact {
  const lastMessageTime = Date.now();
  const greeting = candidate.greeting?.trim();
  const preview: LastMessageInfo | undefined = greeting
    ? {
        lastMessage: greeting,
        lastMessageTime,
        lastMessageRole: 'assistant',
        lastMessageType: 'text',
      }
    : undefined;
  return {
    ...pickPlazaRolePublicFields(candidate),
    ...getContactDefaultValues(),
    id: candidate.id,
    name: candidate.name,
    templateId: candidate.templateId,
    creationMode: 'basic',
    lastMessageTime,
    ...preview,
    ...(preview && { lastAssistantMessage: preview }),
  };
}

/** Without an answer the chat is bound to its conversation at a later start. */
async function fetchCid(serverId?: string): Promise<string | undefined> {
  try {
    const { results } = await batchImportMessages();
    return results?.find(({ botId }) => botId === serverId)?.cid;
  } catch {
    return undefined;
  }
}

/** The role is there already, so that it goes on without its first words if they are lost. */
async function storeGreeting({ id, lastMessage, lastMessageTime }: Contact): Promise<void> {
  if (!lastMessage) return;
  try {
    await MessageRepository.insert(id, {
      id: createId(),
      role: 'assistant',
      content: JSON.stringify({ type: 'text', content: lastMessage }),
      createdAt: lastMessageTime ?? Date.now(),
      syncStatus: 'pending',
    });
  } catch (error) {
    reportError(error, { module: 'discover-role', operation: 'storeGreeting' });
  }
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
  const cid = await fetchCid(bot.id);
  const contact = { ...record, ...created, id: record.id, serverId: bot.id, ...(cid && { cid }) };
  setContacts((contacts) => [contact, ...contacts]);
  await storeGreeting(record);
  trackCreated(candidate);
  return true;
}
