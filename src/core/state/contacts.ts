import type { Contact } from '@/model';
import { atomStore } from './accountState';
import { contactsAtom } from './atoms';

export const getContacts = (): Contact[] => atomStore.get(contactsAtom);

export function setContacts(update: (contacts: Contact[]) => Contact[]): void {
  atomStore.set(contactsAtom, update);
}

const findContact = (id: string) => getContacts().find((contact) => contact.id === id);

/**
 * Returns the `cid` of a 1:1 chat, which is the id of the chat's conversation on the server.
 * Returns undefined if there is no conversation yet.
 */
export const getCidByChatId = (chatId: string): string | undefined =>
  findContact(chatId)?.cid || undefined;

let isFirstCidFetchOver = false;

/**
 * Whether the app has already fetched, or tried to fetch, the ids of the roles' conversations
 * (`cid`), and has emitted `BIND_CID_READY`. Code that starts later has missed the event, so it
 * must check this value.
 */
export const hasFirstCidFetchEnded = (): boolean => isFirstCidFetchOver;
export const setFirstCidFetchEnded = (hasEnded: boolean): void => {
  isFirstCidFetchOver = hasEnded;
};
