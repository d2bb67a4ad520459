import { waitWithTimeout } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { getContacts, setContacts } from '@/core/state';
import type { Contact, GroupMember } from '@/model';
import { buildFallbackBriefCard, generateBriefCard } from './briefCard';

const BRIEF_CARD_TIMEOUT_MS = 6000;

/**
 * Resolves to the card that the AI writes. If the AI fails or takes too long, resolves to a card
 * that is built from the role's settings. Never rejects, because `generateBriefCard` never does.
 */
async function generateBriefCardWithTimeout(contact: Contact): Promise<string> {
  const card = await waitWithTimeout(generateBriefCard(contact), BRIEF_CARD_TIMEOUT_MS);
  return card ?? buildFallbackBriefCard(contact);
}

const hasAiGeneratedBriefCard = (contact: Contact): boolean =>
  !!contact.groupBriefCard && contact.groupBriefCard !== buildFallbackBriefCard(contact);

/**
 * Creates the brief cards of members: short descriptions that tell the AI how a role talks in
 * groups. They are stored with the roles. If the AI fails, stores a card that is built from the
 * role's settings, and the next call asks the AI again. Never replaces a card from the AI. Stores
 * nothing if the user signs out meanwhile.
 */
export async function ensureBriefCards(
  members: readonly Pick<GroupMember, 'roleId'>[],
): Promise<void> {
  const signal = getSessionSignal();
  const memberIds = new Set(members.map(({ roleId }) => roleId));
  const rolesWithoutCard = getContacts().filter(
    (contact) => memberIds.has(contact.id) && !hasAiGeneratedBriefCard(contact),
  );
  if (rolesWithoutCard.length === 0) return;

  const newCards = new Map<string, string>();
  await Promise.all(
    rolesWithoutCard.map(async (role) => {
      newCards.set(role.id, await generateBriefCardWithTimeout(role));
    }),
  );
  if (signal.aborted) return;

  setContacts((contacts) =>
    contacts.map((contact) => {
      const newCard = newCards.get(contact.id);
      // Another call may have stored a card during the requests. In that case, keep the stored
      // card.
      if (!newCard || hasAiGeneratedBriefCard(contact)) return contact;
      return { ...contact, groupBriefCard: newCard };
    }),
  );
}
