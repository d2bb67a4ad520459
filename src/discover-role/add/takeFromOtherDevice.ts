import { apiClient, QUIETLY, waitBriefly } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { setContacts } from '@/core/state';
import type { Contact } from '@/model';
import { convertContactToClient, fetchCidByServerId, type BotRecord } from '@/roles';

/** The newest roles come first, and whatever is older was in the list at the start. */
const NEWEST = { limit: 20, loadMoreKey: '', withDeleted: false };

async function findOnServer({ id, templateId }: Contact): Promise<BotRecord | undefined> {
  const reading = apiClient.post<{ bots?: BotRecord[] }>('/v1/bot/paginate', NEWEST, QUIETLY);
  const newest = await waitBriefly(reading.catch(() => undefined));
  // Under the new role's own id, it is the one of an add that got no answer.
  return newest?.bots?.find((bot) => bot.templateId === templateId && bot.clientBotId !== id);
}

/**
 * The list of roles is read at the start only. When another device has added the wanted one since,
 * it comes into the list now. Answers its id then.
 */
export async function takeFromOtherDevice(wanted: Contact): Promise<string | undefined> {
  const signal = getSessionSignal();
  const bot = wanted.templateId ? await findOnServer(wanted) : undefined;
  if (!bot) return undefined;
  const cid = await fetchCidByServerId(bot.id);
  if (signal.aborted) return undefined;
  const role = { ...convertContactToClient(bot), ...(cid && { cid }) };
  setContacts((contacts) => [role, ...contacts.filter(({ id }) => id !== role.id)]);
  return role.id;
}
