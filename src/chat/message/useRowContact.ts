import { useState } from 'react';
import type { Contact } from '@/model';

/** What rows show of the role, or need to act on it. */
const SHOWN = [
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
 * The role for the rows of its chat. Its record changes with every message, and the rows are not
 * to be drawn again for it: they get the same record until something in it changes that they show.
 */
export function useRowContact(contact?: Contact): Contact | undefined {
  const [kept, keep] = useState(contact);
  if (SHOWN.every((field) => contact?.[field] === kept?.[field])) return kept;
  keep(contact);
  return contact;
}
