import { getSessionSignal } from '@/core/events';
import { getContacts, setContacts } from '@/core/state';
import type { Contact, GroupMember } from '@/model';
import { buildFallbackBriefCard, generateBriefCard } from './briefCard';

const DEFAULT_TIMEOUT_MS = 6000;

/** Resolves to the AI's description, or to the role's own settings if the AI takes too long. */
async function createCard(contact: Contact, timeoutMs: number): Promise<string> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeoutFallback = new Promise<string>((resolve) => {
    timer = setTimeout(() => resolve(buildFallbackBriefCard(contact)), timeoutMs);
  });
  const card = await Promise.race([generateBriefCard(contact), timeoutFallback]);
  clearTimeout(timer);
  return card;
}

/** Creates missing descriptions of members. They are stored with the roles, and never replaced. */
export async function ensureBriefCards(
  members: readonly Pick<GroupMember, 'roleId'>[],
  { timeoutMs = DEFAULT_TIMEOUT_MS }: { timeoutMs?: number } = {},
): Promise<void> {
  const signal = getSessionSignal();
  const ids = new Set(members.map(({ roleId }) => roleId));
  const contactsWithoutCard = getContacts().filter(
    ({ id, groupBriefCard }) => ids.has(id) && !groupBriefCard,
  );
  const cards = new Map(
    await Promise.all(
      contactsWithoutCard.map(
        async (contact) => [contact.id, await createCard(contact, timeoutMs)] as const,
      ),
    ),
  );
  if (cards.size === 0 || signal.aborted) return;
  setContacts((contacts) =>
    contacts.map((contact) => {
      const card = cards.get(contact.id);
      return card && !contact.groupBriefCard ? { ...contact, groupBriefCard: card } : contact;
    }),
  );
}
