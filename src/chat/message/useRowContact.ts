import { useState } from 'react';
import type { Contact } from '@/model';

/** The fields of a role that rows show, or pass to their handlers. */
const ROW_FIELDS = [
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
 * Returns the role for the rows of its chat. The role's record changes with each message, but this
 * object stays the same until one of `ROW_FIELDS` changes. That prevents needless re-renders.
 */
export function useRowContact(contact?: Contact): Contact | undefined {
  const [rowContact, setRowContact] = useState(contact);
  const isUnchanged = ROW_FIELDS.every((field) => contact?.[field] === rowContact?.[field]);
  if (isUnchanged) return rowContact;
  setRowContact(contact);
  return contact;
}
