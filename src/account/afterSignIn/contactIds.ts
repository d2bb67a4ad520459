import { SyncStorage } from '@/core/state';
import type { Contact } from '@/model';
import { getLegacyChatStorageKey } from '@/session';

const toHex = (value: number, digits: number): string =>
  (value >>> 0).toString(16).padStart(digits, '0');

function hash(text: string, seed: number, factor: number): number {
  let value = seed;
  for (let i = 0; i < text.length; i += 1) {
    value = (value * 33 + text.charCodeAt(i) * factor) >>> 0;
  }
  return value;
}

/**
 * Derives an id that looks like a UUID. The same account and role get the same id on every device.
 */
export function generateStableId(accountId: string, oldId: string): string {
  const source = `${accountId}:${oldId}`;
  const first = hash(source, 5381, 1);
  const second = hash(source, 0, 31);
  const third = hash(source, 0, 17);
  return [
    toHex(first, 8),
    toHex(first >>> 16, 4),
    toHex((second & 0x0fff) | 0x4000, 4),
    toHex((third & 0x3fff) | 0x8000, 4),
    toHex((second & 0xffff0000) | (third >>> 16), 12),
  ].join('-');
}

function moveLegacyChat(oldId: string, newId: string): void {
  const oldKey = getLegacyChatStorageKey(oldId);
  const messages = SyncStorage.getItem(oldKey);
  if (messages === null) return;
  SyncStorage.setItem(getLegacyChatStorageKey(newId), messages);
  SyncStorage.removeItem(oldKey);
}

/**
 * Gives the preset roles new ids that belong to the account, and moves their stored chats to these
 * ids. Early app versions used the same ids for all users.
 */
export const batchFixContactsIds = (contacts: Contact[], accountId: string): Contact[] =>
  contacts.map((contact) => {
    if (!contact.id.startsWith('ai_')) return contact;
    const id = generateStableId(accountId, contact.id);
    moveLegacyChat(contact.id, id);
    return { ...contact, id };
  });
