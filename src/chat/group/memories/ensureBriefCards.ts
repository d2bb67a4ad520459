import { getSessionSignal } from '@/core/events';
import { getContacts, setContacts } from '@/core/state';
import type { Contact, GroupMember } from '@/model';
import { buildFallbackBriefCard, generateBriefCard } from './briefCard';

const DEFAULT_TIMEOUT_MS = 6000;

/** The AI's card, or the role's own words when that takes too long. */
async function makeCard(contact: Contact, timeoutMs: number): Promise<string> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const late = new Promise<string>((resolve) => {
    timer = setTimeout(() => resolve(buildFallbackBriefCard(contact)), timeoutMs);
  });
  const card = await Promise.race([generateBriefCard(contact), late]);
  clearTimeout(timer);
  return card;
}

/** Gives a card to those members that have none. All groups share it, and it is never replaced. */
export async function ensureBriefCards(
  members: readonly Pick<GroupMember, 'roleId'>[],
  { timeoutMs = DEFAULT_TIMEOUT_MS }: { timeoutMs?: number } = {},
): Promise<void> {
  const signal = getSessionSignal();
  const ids = new Set(members.map(({ roleId }) => roleId));
  const without = getContacts().filter(({ id, groupBriefCard }) => ids.has(id) && !groupBriefCard);
  const cards = new Map(
    await Promise.all(
      without.map(async (contact) => [contact.id, await makeCard(contact, timeoutMs)] as const),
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
