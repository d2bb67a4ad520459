import { getServerTime } from '@/core/api/serverTime';
import type { Contact } from '@/model';
import {
  convertContactToClient,
  getContactDefaultValues,
  pickPlazaRolePublicFields,
  type BotRecord,
} from '@/roles';

/** Builds the user's copy of a published role, with the given id. */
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
