import type { Contact } from '@/model';
import { createId } from '@/platform/ids';
import {
  convertContactToClient,
  getContactDefaultValues,
  pickPlazaRolePublicFields,
  type BotRecord,
} from '@/roles';

/** The role that a user would get from a published one. */
export function contactFromBot(bot: BotRecord): Contact {
  const role = convertContactToClient(bot);
  return {
    ...getContactDefaultValues(),
    ...pickPlazaRolePublicFields(role),
    id: createId(),
    name: role.name,
    templateId: bot.id,
    creationMode: 'basic',
    lastMessageTime: Date.now(),
  };
}
