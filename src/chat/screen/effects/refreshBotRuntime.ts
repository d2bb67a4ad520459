import { i18n } from '@/core/i18n';
import { getContacts, updateRole } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import {
  cacheRoleReviewStatusAndImages,
  fetchBotDetail,
  mergeBotDetail,
  pickRoleReviewStatusAndImages,
  resolveBotDetailId,
  reviewChangeToastKey,
  shouldRefreshBotSettings,
} from '@/roles/contacts';

const findRole = (contactId: string): Contact | undefined =>
  getContacts().find(({ id }) => id === contactId);

/**
 * Returns undefined if the role was deleted, edited, or linked to another server record during the
 * request. The server's response is then stale.
 */
function findRoleIfUnchanged(before: Contact): Contact | undefined {
  const current = findRole(before.id);
  const isRelinked = before.serverId && current?.serverId && current.serverId !== before.serverId;
  const hasNewerSettings = current?.settingVersion !== before.settingVersion;
  return isRelinked || hasNewerSettings ? undefined : current;
}

function showToastIfRolePassedReview(before: Contact, bot: Partial<Contact>): void {
  const oldStatus = before.reviewStatus || before.status;
  const notice = reviewChangeToastKey(oldStatus, bot.reviewStatus || oldStatus);
  if (notice) toast.success(i18n.t(notice));
}

/**
 * Updates a role on this device (a contact) from its record on the server (a bot). Never rejects. A
 * failed request is repeated when the chat is next opened.
 */
export async function refreshBotRuntime(contactId: string, signal: AbortSignal): Promise<void> {
  const before = findRole(contactId);
  const botId = before && resolveBotDetailId(before);
  if (!botId) return;

  const response = await fetchBotDetail(botId);
  if (signal.aborted) return;
  const role = findRoleIfUnchanged(before);
  if (!role) return;
  if (!response.ok) {
    if (response.notFound) updateRole(contactId, { sourceDeleted: true });
    return;
  }

  const bot = response.contact;
  // Other screens read the review status and the images from the query cache.
  cacheRoleReviewStatusAndImages(botId, pickRoleReviewStatusAndImages(bot));
  updateRole(contactId, {
    // The mode "settings" also copies the persona.
    ...mergeBotDetail(role, bot, shouldRefreshBotSettings(role, bot) ? 'settings' : 'runtime'),
    sourceDeleted: false,
    // `serverId` links the role to its record on the server. Restore the link if another change has
    // removed it during the request.
    serverId: role.serverId || before.serverId,
  });
  showToastIfRolePassedReview(before, bot);
}
