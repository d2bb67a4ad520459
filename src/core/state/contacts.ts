import type { Contact } from '@/model';
import { store } from './accountState';
import { contactsAtom } from './atoms';

export const getContacts = (): Contact[] => store.get(contactsAtom);

export function setContacts(update: (contacts: Contact[]) => Contact[]): void {
  store.set(contactsAtom, update);
}

const findContact = (id: string) => getContacts().find((contact) => contact.id === id);

/** Returns the server's conversation id of a 1:1 chat, or undefined until the chat is linked. */
export const getCidByChatId = (chatId: string): string | undefined =>
  findContact(chatId)?.cid || undefined;

let bindCidReadyEmitted = false;

/** Whether the event `BIND_CID_READY` was already emitted, for code that starts later. */
export const getBindCidReadyEmitted = (): boolean => bindCidReadyEmitted;
export const setBindCidReadyEmitted = (emitted: boolean): void => {
  bindCidReadyEmitted = emitted;
};
