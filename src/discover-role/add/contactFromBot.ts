import { getServerTime } from '@/core/api/serverTime';
import type { Contact } from '@/model';
import {
  convertContactToClient,
  getContactDefaultValues,
  pickPlazaRolePublicFields,
  type BotRecord,
} from '@/roles';

/** The role, under the given id, that a user would get from a published one. */
export function contactFromBot(bot: BotRecord, id: string): Contact {
  const role = convertContactToClient(bot);
  return {
    ...getContactDefaultValues(),
    ...pickPlazaRolePublicFields(role),
    id,
    name: role.name,
    templateId: bot.id,
    creationMode: 'basic',
    lastMessageTime: getServerTime(),
  };
}
