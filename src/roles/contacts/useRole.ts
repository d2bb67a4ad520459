import { useAtomValue } from 'jotai';
import { selectAtom } from 'jotai/utils';
import { useMemo } from 'react';
import { contactsAtom } from '@/core/state';
import type { Contact } from '@/model';

/** What changes with every message, and what only the list of chats shows. */
type ListFields =
  | 'lastMessage'
  | 'lastMessageRole'
  | 'lastMessageTime'
  | 'lastMessageType'
  | 'lastAssistantMessage'
  | 'interactionCount';

/** A role as its chat shows it. */
export type ShownRole = Omit<Contact, ListFields>;

function findShown(contacts: Contact[], roleId: string): ShownRole | undefined {
  const contact = contacts.find(({ id }) => id === roleId);
  if (!contact) return undefined;
  const {
    lastMessage,
    lastMessageRole,
    lastMessageTime,
    lastMessageType,
    lastAssistantMessage,
    interactionCount,
    ...role
  } = contact;
  return role;
}

const isSame = (a?: ShownRole, b?: ShownRole): boolean => {
  if (!a || !b) return a === b;
  const fields = Object.entries(a);
  return (
    fields.length === Object.keys(b).length &&
    fields.every(([name, value]) => value === b[name as keyof ShownRole])
  );
};

/**
 * One role, for what draws each message of its chat: it stays the same object while only the
 * preview in the list of chats changes, so that a new message does not draw all others again.
 */
export function useRole(roleId: string): ShownRole | undefined {
  const roleAtom = useMemo(
    () => selectAtom(contactsAtom, (contacts) => findShown(contacts, roleId), isSame),
    [roleId],
  );
  return useAtomValue(roleAtom);
}
