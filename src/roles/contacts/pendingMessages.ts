import type { Contact, LocalMessage } from '@/model';

/**
 * The maximum number of unanswered transfers and red packets (gifts of money) in a role's record.
 * If there are more, the oldest are removed.
 */
const MAX_UNCLAIMED_MONEY_MESSAGES = {
  pendingTransferMessages: 10,
  pendingRedPacketMessages: 50,
} as const;

type UnclaimedMoneyListFieldName = keyof typeof MAX_UNCLAIMED_MONEY_MESSAGES;

export interface UnclaimedMoneyListChange {
  type: 'add' | 'delete' | 'clear';
  added?: LocalMessage[];
  deleted?: LocalMessage[];
}

/**
 * Updates a role's list of unanswered transfers or red packets (gifts of money). Returns the
 * changed record of the role.
 */
export function applyPendingMessagesUpdate(
  contact: Contact,
  field: UnclaimedMoneyListFieldName,
  { type, added = [], deleted = [] }: UnclaimedMoneyListChange,
): Contact {
  const current = contact[field] ?? [];
  const getIds = (messages: LocalMessage[]) => new Set(messages.map(({ id }) => id));
  switch (type) {
    case 'clear':
      return { ...contact, [field]: [] };
    case 'add': {
      const knownIds = getIds(current);
      const newMessages = added.filter(({ id }) => !knownIds.has(id));
      if (newMessages.length === 0) return contact;
      return {
        ...contact,
        [field]: [...current, ...newMessages].slice(-MAX_UNCLAIMED_MONEY_MESSAGES[field]),
      };
    }
    case 'delete': {
      if (deleted.length === 0) return contact;
      const deletedIds = getIds(deleted);
      return { ...contact, [field]: current.filter(({ id }) => !deletedIds.has(id)) };
    }
    default:
      return contact;
  }
}
