import type { Contact } from '@/model';
import { store } from './accountState';
import { contactsAtom } from './atoms';

export const getContacts = (): Contact[] => store.get(contactsAtom);

export function setContacts(update: (contacts: Contact[]) => Contact[]): void {
  store.set(contactsAtom, update);
}

const findContact = (id: string) => getContacts().find((contact) => contact.id === id);

/** The server's conversation of a 1:1 chat, once it is bound. */
export const getCidByChatId = (chatId: string): string | undefined =>
  findContact(chatId)?.cid || undefined;

let bindCidReadyEmitted = false;

/** Whether the chats were bound to server conversations already, for those who start later. */
export const getBindCidReadyEmitted = (): boolean => bindCidReadyEmitted;
export const setBindCidReadyEmitted = (emitted: boolean): void => {
  bindCidReadyEmitted = emitted;
};
