import { atom } from 'jotai';
import { useMemo } from 'react';
import { getSessionSignal } from '@/core/events';
import { contactsAtom, useAtomValue } from '@/core/state';
import {
  createContactAndMomentSetters,
  createContactSetters,
  createUnclaimedMoneyListUpdaters,
} from './contactSetters';

/**
 * Returns a role and functions that change it. The functions stay the same until the id or the
 * session changes.
 */
export function useContact(contactId: string) {
  const contactAtom = useMemo(
    () => atom((get) => get(contactsAtom).find(({ id }) => id === contactId)),
    [contactId],
  );
  const contact = useAtomValue(contactAtom);
  const session = getSessionSignal();
  const setters = useMemo(
    () => ({
      ...createContactSetters(contactId),
      ...createUnclaimedMoneyListUpdaters(contactId),
      ...createContactAndMomentSetters(contactId, session),
    }),
    [contactId, session],
  );
  return { contact, ...setters };
}
