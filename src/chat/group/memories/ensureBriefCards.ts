import { getSessionSignal } from '@/core/events';
import { getContacts, updateRole } from '@/core/state';
import type { Contact, GroupMember } from '@/model';
import { buildFallbackBriefCard, generateBriefCard } from './briefCard';

/**
 * Lets the AI write the missing brief cards, which are short descriptions of the roles for group
 * chats. If the AI fails, stores nothing, so that the next call asks the AI again.
 */
export async function ensureBriefCards(
  members: readonly Pick<GroupMember, 'roleId'>[],
): Promise<void> {
  const memberIds = new Set(members.map(({ roleId }) => roleId));
  const rolesWithoutCard = getContacts().filter(
    (contact) => memberIds.has(contact.id) && !hasBriefCardFromAi(contact),
  );
  await Promise.all(rolesWithoutCard.map(requestAndStoreBriefCard));
}

/**
 * Whether the AI has written the role's brief card, a short description for group chats. Earlier
 * versions of the app also stored cards that were built from the role's settings.
 */
const hasBriefCardFromAi = (contact: Contact): boolean =>
  Boolean(contact.groupBriefCard) && contact.groupBriefCard !== buildFallbackBriefCard(contact);

async function requestAndStoreBriefCard(role: Contact): Promise<void> {
  const signal = getSessionSignal();
  const card = await generateBriefCard(role);
  const hasFailed = card === buildFallbackBriefCard(role);
  if (hasFailed || signal.aborted) return;
  // Another call may have stored a card during the request. In that case, keep the stored card.
  updateRole(role.id, (current) =>
    hasBriefCardFromAi(current) ? current : { ...current, groupBriefCard: card },
  );
}
