import { waitWithTimeout } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { getContacts, setContacts } from '@/core/state';
import type { Contact, GroupMember } from '@/model';
import { buildFallbackBriefCard, generateBriefCard } from './briefCard';

const ROLE_SUMMARY_TIMEOUT_MS = 6000;

/**
 * Resolves to a short description of the role for group chats, written by the AI. If the AI fails
 * or takes too long, builds the description from the role's settings. Never rejects.
 */
async function summarizeRoleWithTimeout(contact: Contact): Promise<string> {
  const card = await waitWithTimeout(generateBriefCard(contact), ROLE_SUMMARY_TIMEOUT_MS);
  return card ?? buildFallbackBriefCard(contact);
}

/**
 * Creates the missing brief cards of members: short descriptions that tell the AI how a role talks
 * in groups. They are stored with the roles and never replaced. Stores nothing if the user signs
 * out meanwhile.
 */
export async function ensureBriefCards(
  members: readonly Pick<GroupMember, 'roleId'>[],
): Promise<void> {
  const signal = getSessionSignal();
  const memberIds = new Set(members.map(({ roleId }) => roleId));
  const rolesWithoutCard = getContacts().filter(
    ({ id, groupBriefCard }) => memberIds.has(id) && !groupBriefCard,
  );
  if (rolesWithoutCard.length === 0) return;

  const newCards = new Map<string, string>();
  await Promise.all(
    rolesWithoutCard.map(async (role) => {
      newCards.set(role.id, await summarizeRoleWithTimeout(role));
    }),
  );
  if (signal.aborted) return;

  setContacts((contacts) =>
    contacts.map((contact) => {
      const newCard = newCards.get(contact.id);
      // Another call may have stored a card during the requests. In that case, keep the stored
      // card.
      if (!newCard || contact.groupBriefCard) return contact;
      return { ...contact, groupBriefCard: newCard };
    }),
  );
}
