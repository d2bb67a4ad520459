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
 * Updates the stored role. `before` is the role as it was before the request. Does nothing if the
 * role has been linked to another record on the server since then.
 */
function updateCurrentContact(before: Contact, update: (contact: Contact) => Contact): void {
  const isSameRole = ({ id, serverId }: Contact) =>
    id === before.id && (!before.serverId || !serverId || serverId === before.serverId);
  setContacts((contacts) =>
    contacts.map((contact) => (isSameRole(contact) ? update(contact) : contact)),
  );
}

interface BotUpdate {
  /**
   * What `mergeBotDetail` updates in the contact:
   * - `runtime`: the state, images and facts of the role
   * - `settings`: the same fields and the persona
   */
  mode: 'settings' | 'runtime';
  /**
   * The fields of the server's record to store in the query cache, where other screens read them.
   */
  cachedDetail: Partial<Contact>;
}

/**
 * Compares the stored role with its record on the server (`bot`), and returns what to update.
 * Returns undefined if nothing needs an update.
 */
function getBotUpdate(before: Contact, bot: Partial<Contact>): BotUpdate | undefined {
  const cachedDetail = { ...pickBotRuntimeFields(bot), ...pickBotMediaFields(bot) };
  if (shouldRefreshBotSettings(before, bot)) return { mode: 'settings', cachedDetail };
  const hasFields = [cachedDetail, pickBotTags(bot)].some((fields) => !isEmpty(fields));
  return hasFields ? { mode: 'runtime', cachedDetail } : undefined;
}

/** Shows a toast if the server has finished reviewing the role. */
function showReviewToast(before: Contact, bot: Partial<Contact>): void {
  const oldStatus = getReviewStatus(before);
  const notice = reviewChangeToastKey(oldStatus, bot.reviewStatus || oldStatus);
  if (notice) toast.success(i18n.t(notice));
}

/**
 * Updates a role from its record on the server. Also notifies the user if the review of the role
 * has ended. Changes nothing once the signal is aborted. After a failed request, the next update
 * follows when the chat is opened again. Never rejects.
 */
export async function refreshBotRuntime(contactId: string, signal: AbortSignal): Promise<void> {
  const before = getContacts().find(({ id }) => id === contactId);
  const botId = before && resolveBotDetailId(before);
  if (!botId) return;

  const response = await fetchBotDetail(botId);
  if (signal.aborted) return;
  if (!response.ok) {
    if (response.notFound && !before.sourceDeleted) {
      updateCurrentContact(before, (contact) => ({ ...contact, sourceDeleted: true }));
    }
    return;
  }

  const bot = response.contact;
  const update = getBotUpdate(before, bot);
  if (!update) return;
  queryClient.setQueryData([queryKeys.botDetail, botId], update.cachedDetail);
  updateCurrentContact(before, (contact) => ({
    ...mergeBotDetail(contact, bot, update.mode),
    sourceDeleted: false,
    // `serverId` links the role to its record on the server. Restore the link if another change has
    // removed it during the request.
    serverId: contact.serverId || before.serverId,
  }));
  showReviewToast(before, bot);
}
