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

const getReviewStatus = ({ reviewStatus, status }: Partial<Contact>) => reviewStatus || status;

/**
 * Updates the current record of a role. Does nothing if the role has been linked to another bot
 * since `before` was read.
 */
function changeContact(before: Contact, update: (contact: Contact) => Contact): void {
  const isSameRole = ({ id, serverId }: Contact) =>
    id === before.id && (!before.serverId || !serverId || serverId === before.serverId);
  setContacts((contacts) =>
    contacts.map((contact) => (isSameRole(contact) ? update(contact) : contact)),
  );
}

/**
 * Updates a role from its record on the server. Also notifies the user if the review of the role
 * has ended. Changes nothing once the signal is aborted. Never rejects.
 */
export async function refreshBotRuntime(contactId: string, signal: AbortSignal): Promise<void> {
  const before = getContacts().find(({ id }) => id === contactId);
  const botId = before && resolveBotDetailId(before);
  if (!botId) return;

  const response = await fetchBotDetail(botId);
  if (signal.aborted) return;
  if (!response.ok) {
    if (response.notFound && !before.sourceDeleted) {
      changeContact(before, (contact) => ({ ...contact, sourceDeleted: true }));
    }
    return;
  }

  const bot = response.contact;
  const runtimeFields = pickBotRuntimeFields(bot);
  const mediaFields = pickBotMediaFields(bot);
  const mode = shouldRefreshBotSettings(before, bot) ? 'settings' : 'runtime';
  const hasNoFields = [runtimeFields, mediaFields, pickBotTags(bot)].every(isEmpty);
  if (mode === 'runtime' && hasNoFields) return;

  queryClient.setQueryData([queryKeys.botDetail, botId], { ...runtimeFields, ...mediaFields });
  changeContact(before, (contact) => ({
    ...mergeBotDetail(contact, bot, mode),
    sourceDeleted: false,
    id: contact.id,
    serverId: contact.serverId || before.serverId,
  }));
  const oldStatus = getReviewStatus(before);
  const notice = reviewChangeToastKey(oldStatus, bot.reviewStatus || oldStatus);
  if (notice) toast.success(i18n.t(notice));
}
