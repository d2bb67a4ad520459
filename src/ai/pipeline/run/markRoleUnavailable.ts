import { getSessionSignal } from '@/core/events';
import { updateRole } from '@/core/state';
import type { Contact } from '@/model';
import { fetchBotDetail, pickBotRuntimeFields, resolveBotDetailId } from '@/roles/contacts';

/**
 * Records that the server allows no chats with a role, and why. The chat then shows the reason.
 */
export async function markRoleUnavailable(contact: Contact): Promise<void> {
  const session = getSessionSignal();
  const botId = resolveBotDetailId(contact);
  const bot = botId ? await fetchBotDetail(botId) : undefined;
  if (session.aborted) return;
  if (bot && !bot.ok && bot.notFound) {
    updateRole(contact.id, { sourceDeleted: true });
    return;
  }
  const serverFields = bot?.ok ? pickBotRuntimeFields(bot.contact) : {};
  updateRole(contact.id, { ...serverFields, canChat: false });
}
