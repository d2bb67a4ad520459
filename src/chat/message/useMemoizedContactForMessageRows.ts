import { useState } from 'react';
import type { Contact } from '@/model';

/** The fields of a role that message rows show or pass to their event handlers. */
const CONTACT_FIELDS_IN_MESSAGE_ROWS = [
  'id',
  'name',
  'avatar',
  'cid',
  'serverId',
  'blocked',
  'blockedByUser',
  'deleted',
  'sourceDeleted',
  'tapSuffix',
  'voice',
] as const satisfies readonly (keyof Contact)[];

/**
 * Returns a role for use in message rows. Prevents unnecessary re-renders: the stored role changes
 * with each message, but the returned object only changes when one of `CONTACT_FIELDS_IN_MESSAGE_ROWS` does.
 */
export function useMemoizedContactForMessageRows(contact?: Contact): Contact | undefined {
  const [rowContact, setRowContact] = useState(contact);
  const isUnchanged = CONTACT_FIELDS_IN_MESSAGE_ROWS.every(
    (field) => contact?.[field] === rowContact?.[field],
  );
  if (isUnchanged) return rowContact;
  setRowContact(contact);
  return contact;
}
