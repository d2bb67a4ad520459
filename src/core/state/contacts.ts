import type { Contact } from '@/model';
import { store } from './accountState';
import { contactsAtom } from './atoms';

export const getContacts = (): Contact[] => store.get(contactsAtom);

export function setContacts(update: (contacts: Contact[]) => Contact[]): void {
  store.set(contactsAtom, update);
}

const findContact = (id: string) => getContacts().find((contact) => contact.id === id);

/**
 * Returns the id (`cid`) of the server's conversation for a 1:1 chat. Returns undefined until the
 * chat is linked to a conversation.
 */
export const getCidByChatId = (chatId: string): string | undefined =>
  findContact(chatId)?.cid || undefined;

let bindCidReadyEmitted = false;

/**
 * Whether the event `BIND_CID_READY` was already emitted. Check this in code that may have missed
 * the event.
 */
export const getBindCidReadyEmitted = (): boolean => bindCidReadyEmitted;
export const setBindCidReadyEmitted = (emitted: boolean): void => {
  bindCidReadyEmitted = emitted;
};
