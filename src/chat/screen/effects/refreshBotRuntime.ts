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

const getReviewStatus = ({ reviewStatus, status }: Partial<Contact>) => reviewStatus || status;

/**
 * Updates the stored role after a request. `before` is the role as it was before the request. Does
 * nothing if the role now belongs to another record on the server (`serverId`).
 */
function updateRoleIfServerIdUnchanged(
  before: Contact,
  update: (contact: Contact) => Contact,
): void {
  const isRelinked = ({ serverId }: Contact) =>
    Boolean(before.serverId && serverId && serverId !== before.serverId);
  setContacts((contacts) =>
    contacts.map((contact) =>
      contact.id === before.id && !isRelinked(contact) ? update(contact) : contact,
    ),
  );
}

/** Shows a toast if the role has just passed its review. */
function showToastIfRolePassedReview(before: Contact, bot: Partial<Contact>): void {
  const oldStatus = getReviewStatus(before);
  const notice = reviewChangeToastKey(oldStatus, bot.reviewStatus || oldStatus);
  if (notice) toast.success(i18n.t(notice));
}

/**
 * Updates a stored role (a contact) from its record on the server (a bot). Shows a toast if the role
 * has just passed its review. Never rejects: after a failed request, the role is updated when the
 * chat is next opened.
 */
export async function refreshBotRuntime(contactId: string, signal: AbortSignal): Promise<void> {
  const before = getContacts().find(({ id }) => id === contactId);
  const botId = before && resolveBotDetailId(before);
  if (!botId) return;

  const response = await fetchBotDetail(botId);
  if (signal.aborted) return;
  if (!response.ok) {
    if (response.notFound && !before.sourceDeleted) {
      updateRoleIfServerIdUnchanged(before, (contact) => ({ ...contact, sourceDeleted: true }));
    }
    return;
  }

  const bot = response.contact;
  const isPersonaOutdated = shouldRefreshBotSettings(before, bot);
  // The state and the images of the role. Other screens read them from the query cache.
  const stateAndImages = { ...pickBotRuntimeFields(bot), ...pickBotMediaFields(bot) };
  const hasKnownFields = Object.keys({ ...stateAndImages, ...pickBotTags(bot) }).length > 0;
  if (!isPersonaOutdated && !hasKnownFields) return;

  queryClient.setQueryData([queryKeys.botDetail, botId], stateAndImages);
  updateRoleIfServerIdUnchanged(before, (contact) => ({
    // The mode "settings" also copies the persona.
    ...mergeBotDetail(contact, bot, isPersonaOutdated ? 'settings' : 'runtime'),
    sourceDeleted: false,
    // `serverId` links the role to its record on the server. Restore the link if another change has
    // removed it during the request.
    serverId: contact.serverId || before.serverId,
  }));
  showToastIfRolePassedReview(before, bot);
}
