import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { getContacts, setContacts } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import {
  fetchBotDetail,
  mergeBotDetail,
  pickBotMediaFields,
  pickBotRuntimeFields,
  pickBotTags,
  resolveBotDetailId,
  reviewChangeToastKey,
  shouldRefreshBotSettings,
} from '@/roles/contacts';

const isEmpty = (fields: object) => Object.keys(fields).length === 0;

const statusOf = ({ reviewStatus, status }: Partial<Contact>) => reviewStatus || status;

/** Writes into the record as it is by now, unless it belongs to another role meanwhile. */
function change(before: Contact, update: (contact: Contact) => Contact): void {
  const isSame = ({ id, serverId }: Contact) =>
    id === before.id && (!before.serverId || !serverId || serverId === before.serverId);
  setContacts((contacts) =>
    contacts.map((contact) => (isSame(contact) ? update(contact) : contact)),
  );
}

/** Brings a role in line with its record on the server. `isAbandoned` ends it after the wait. */
export async function refreshBotRuntime(
  contactId: string,
  isAbandoned: () => boolean,
): Promise<void> {
  const before = getContacts().find(({ id }) => id === contactId);
  const botId = before && resolveBotDetailId(before);
  if (!botId) return;

  const answer = await fetchBotDetail(botId);
  if (isAbandoned()) return;
  if (!answer.ok) {
    if (answer.notFound && !before.sourceDeleted) {
      change(before, (contact) => ({ ...contact, sourceDeleted: true }));
    }
    return;
  }

  const bot = answer.contact;
  const runtime = pickBotRuntimeFields(bot);
  const media = pickBotMediaFields(bot);
  const mode = shouldRefreshBotSettings(before, bot) ? 'settings' : 'runtime';
  if (mode === 'runtime' && [runtime, media, pickBotTags(bot)].every(isEmpty)) return;

  queryClient.setQueryData([queryKeys.botDetail, botId], { ...runtime, ...media });
  change(before, (contact) => ({
    ...mergeBotDetail(contact, bot, mode),
    sourceDeleted: false,
    id: contact.id,
    serverId: contact.serverId || before.serverId,
  }));
  const notice = reviewChangeToastKey(statusOf(before), bot.reviewStatus || statusOf(before));
  if (notice) toast.success(i18n.t(notice));
}
