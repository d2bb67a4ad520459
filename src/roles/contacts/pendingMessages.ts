import type { Contact, LocalMessage } from '@/model';

/** Messages that still wait for an answer, oldest first, and how many of them are kept. */
const LIMITS = { pendingTransferMessages: 10, pendingRedPacketMessages: 50 } as const;

type PendingField = keyof typeof LIMITS;

interface PendingChange {
  type: 'add' | 'delete' | 'clear';
  added?: LocalMessage[];
  deleted?: LocalMessage[];
}

export function applyPendingMessagesUpdate(
  contact: Contact,
  field: PendingField,
  { type, added = [], deleted = [] }: PendingChange,
): Contact {
  const current = contact[field] ?? [];
  const idsOf = (messages: LocalMessage[]) => new Set(messages.map(({ id }) => id));
  switch (type) {
    case 'clear':
      return { ...contact, [field]: [] };
    case 'add': {
      const known = idsOf(current);
      const fresh = added.filter(({ id }) => !known.has(id));
      if (fresh.length === 0) return contact;
      return { ...contact, [field]: [...current, ...fresh].slice(-LIMITS[field]) };
    }
    case 'delete': {
      if (deleted.length === 0) return contact;
      const gone = idsOf(deleted);
      return { ...contact, [field]: current.filter(({ id }) => !gone.has(id)) };
    }
    default:
      return contact;
  }
}
